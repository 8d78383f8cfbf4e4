/** The page that a PDF is made of: A4 with its margins. */

export const QW_PDF = {
  /** In points. */
  W: 595.28,
  H: 841.89,
  MX: 42.52,
  MT: 45.35,
  MB: 45.35,
  /** Points to a pixel of the layout. */
  K: 0.75,
  /** Pixels to the point where a page is a picture, and the quality of pictures. */
  S: 2.2,
  Q: 0.9,
} as const

/** In pixels of the layout: the width of the text, and the height of what a page can hold. */
export const TEXT_WIDTH = Math.round((QW_PDF.W - 2 * QW_PDF.MX) / QW_PDF.K)
export const TEXT_HEIGHT = (QW_PDF.H - QW_PDF.MT - QW_PDF.MB) / QW_PDF.K
