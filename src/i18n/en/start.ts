/** The built-in brand on the home screen, which is painted before the app's scripts know the configured one. */
import { QW_BRAND_DEF } from '../brand_texts.ts'

const { slogan, maker } = QW_BRAND_DEF

export const brand = { [slogan[0]]: slogan[2], [maker[0]]: maker[2] }
