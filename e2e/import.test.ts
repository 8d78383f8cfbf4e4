/** Charts in and out: what is pasted or picked is understood, shown, and stored only then. */
import type { Download, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { readXlsx } from '../src/archive/import/xlsx/read.ts'
import { xlsxBuild } from '../src/archive/import/xlsx/write.ts'
import { bridgeCalls, openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { toast } from './seen.ts'
import { answer, present, tap } from './user.ts'

/**
 * The place packs several values between bars. The CSV export is expected to show just 杭州, the
 * part before the first bar.
 */
const HANGZHOU = { prov: '浙江', place: '杭州|120.2|8|0|Asia/Shanghai', dist: '' }
/**
 * The summary starts with an equals sign and holds a comma and double quotes, so it tests whether
 * notes survive unchanged where such characters have a meaning of their own.
 */
const notes = { v: 1, at: 5, ren: { job: '教师' }, events: [], jian: { summary: '=1+1, "早年"' } }
/**
 * What is given in `more` wins over the defaults, since it is spread last. Gender 0 is 女 and 1 is
 * 男, as the expected rows further down show.
 */
const chart = (id: string, name: string, more: Record<string, unknown> = {}) => ({
  ...{ id, name, gender: 0, cal: 'solar', y: 2000, m: 1, d: 1, h: 12, mi: 0, ...HANGZHOU, rev: 2 },
  ...more,
})
/**
 * Set to undefined to undo the date that `chart` fills in by default. JSON.stringify leaves such
 * keys out, and toEqual treats a missing key and an undefined one alike.
 */
const NO_DATE = { y: undefined, m: undefined, d: undefined, h: undefined, mi: undefined }
/**
 * Array order, ids and updatedAt each give a different order, so a mix-up of stored and shown
 * order can be noticed. The names bring an accent, markup and a word that the app uses as a label;
 * the dates are a solar one, a lunar one in a leap month, and four pillars without any date.
 */
const CHARTS = [
  chart('c1700000000003', '沈知白', { updatedAt: 3, notes }),
  chart('c1700000000001', 'Émile <b>', { updatedAt: 9, cal: 'lunar', leap: true, y: 1990, m: 5, d: 12 }),
  chart('c1700000000002', '首页', {
    ...NO_DATE,
    updatedAt: 2,
    cal: 'ganzhi',
    gan: [...'甲丙甲甲'],
    zhi: [...'子寅子子'],
  }),
]

/**
 * Starts with three stored charts unless `charts` says otherwise; an empty array gives an empty
 * list. Keys in `options.storage` are added to the two defaults or replace them one by one.
 */
async function open(options: PageOptions = {}, charts: unknown[] = CHARTS): Promise<Page> {
  const storage = { qw_site: { auth: { guestApp: true } }, qingwu_charts: charts, ...options.storage }
  // The path stands before the options so that a test can change it. The merged storage stands
  // after them, or `options.storage` would push out the defaults.
  const page = await openPage({ path: '?app=1#records', ...options, storage })
  await started(page)
  return page
}

/**
 * Reads localStorage itself, not what the screen shows, so a test can tell a chart that is merely
 * displayed from one that is kept. A missing key counts as an empty list.
 */
const stored = (page: Page): Promise<Record<string, unknown>[]> =>
  page.evaluate(() => JSON.parse(localStorage.getItem('qingwu_charts') ?? '[]'))
/**
 * Matches the beginning of a button's accessible name, so further words after the label do no
 * harm. The name goes into the pattern unescaped: a label with a dot or brackets would need
 * escaping.
 */
const option = async (page: Page, name: string) =>
  page
    .locator('.ways')
    .getByRole('button', { name: new RegExp(`^${name}`) })
    .click()
/**
 * The locator is looked up anew at each use, so it can be polled while the button's text goes from
 * progress to a count or to a refusal. The paste dialog and the preview after it are both
 * confirmed through it.
 */
const confirm = (page: Page) => page.locator('#ad-btns .primary')
const names = (page: Page) => page.locator('.screen.active .rec-row b').allInnerTexts()

/** What a download holds. */
async function bytes(file: Download): Promise<Buffer> {
  const parts: Buffer[] = []
  for await (const part of await file.createReadStream()) parts.push(part)
  return Buffer.concat(parts)
}

/**
 * Returns what the field holds on opening, before anything is typed: this is how the tests see
 * whether an earlier text was kept.
 */
async function openPaste(page: Page): Promise<string> {
  // A click fails when a locator matches several elements, so hidden buttons with the same action
  // are left out.
  await page.locator('[data-tap=recMoreMenu]:visible').click()
  await option(page, '导入')
  await option(page, '粘贴文本')
  return page.locator('#b21-paste').inputValue()
}

/**
 * `fill` replaces a text that was kept from before. The function returns right after the click,
 * while the text may still be being read, so callers poll for the result.
 */
async function paste(page: Page, text: string): Promise<void> {
  await openPaste(page)
  await page.locator('#b21-paste').fill(text)
  await confirm(page).click()
}

async function pick(page: Page, name: string, mimeType: string, buffer: Buffer): Promise<void> {
  await page.locator('[data-tap=recMoreMenu]:visible').click()
  await option(page, '导入')
  // The wait begins before the click that opens the chooser, or the event could pass unheard. It
  // is not awaited here, because nothing would then get to that click.
  const choosing = page.waitForEvent('filechooser')
  await option(page, '选择文件')
  await (await choosing).setFiles({ name, mimeType, buffer })
}

test('a pasted table is shown, put right and imported; only then something is stored', async () => {
  const page = await open()
  // With 生日 as the birth, three rows can be imported: both 林一, who differ in date, and 黄历, whose
  // place is unknown but does not stop the import. Two are skipped: 沈知白, who is stored already,
  // and the 示例 row. One fails, as February has no 30th day.
  const rows = [
    '姓名,性别,来访日,生日,籍贯',
    '林一,男,1999-1-1,1988-11-23 14:20,成都',
    '沈知白,女,,2000-1-1 12:00,杭州',
    '黄历 <i>,女,,1990-5-6 8:00,无此地',
    '林一,男,,1991-5-6 8:00,成都',
    '示例·张三,男,,1990-5-6,',
    '错,男,,1990-2-30,',
  ]
  await paste(page, rows.join('\n'))
  await expect.poll(() => confirm(page).innerText()).toBe('确认导入 3 条')
  const preview = page.locator('#ad-msg')
  // Rows are counted without the heading, so 错 is the sixth although it stands on the seventh
  // line.
  expect(await preview.innerText()).toContain('第 6 条　错：日期不对：1990-2-30')
  expect(await preview.innerText()).toContain('出生地「无此地」没认出')

  // the visit is taken for the birth, and the birth for nothing
  await preview.getByLabel('生日').selectOption('')
  // Only the first row has a visiting date, so one chart is left. Without any date column none is,
  // and the button is disabled. Giving 生日 its meaning back restores the three.
  await preview.getByLabel('来访日').selectOption('date')
  await expect.poll(() => confirm(page).innerText()).toBe('确认导入 1 条')
  await preview.getByLabel('来访日').selectOption('')
  await expect.poll(() => confirm(page).innerText()).toBe('没有可导入的')
  expect(await confirm(page).isDisabled()).toBe(true)
  await preview.getByLabel('生日').selectOption('date')
  await expect.poll(() => confirm(page).innerText()).toBe('确认导入 3 条')

  // a changed mind stores nothing, and need not paste again
  await page.keyboard.press('Escape')
  expect(await stored(page)).toHaveLength(3)
  // The dialog was left by Escape, yet the pasted text is back in the field, unchanged.
  expect(await openPaste(page)).toBe(rows.join('\n'))
  await confirm(page).click()
  // The button is found by its full text, so the click waits until the preview has taken the place
  // of the paste dialog.
  await page.getByRole('button', { name: '确认导入 3 条' }).click()
  await expect.poll(() => toast(page)).toBe('导入 3 条 · 跳过 2 条 · 失败 1 条（已整理 1 条未命名或重名）')
  const all = await stored(page)
  // New charts are appended in the order of their rows. The second 林一 gets a number because the
  // name is taken, which is the one tidied record that the toast mentions.
  expect(all.map(({ name }) => name)).toEqual(['沈知白', 'Émile <b>', '首页', '林一', '黄历 <i>', '林一 2'])
  // Three old and three new charts must make six different ids, even though the new ones are
  // created in one go.
  expect(new Set(all.map(({ id }) => id)).size).toBe(6)
  // The list on the screen puts the first imported row on top, while in the storage it comes
  // fourth.
  expect((await names(page))[0]).toBe('林一')

  // the same once more is there already
  await paste(page, rows.join('\n'))
  // 林一 of 1991 is now stored as 林一 2 and must still be recognised under the name in the pasted
  // row.
  await expect.poll(() => confirm(page).innerText()).toBe('没有可导入的')
  await page.keyboard.press('Escape')

  // the page does not stay with the old rows, which a long list pushes far down
  const many = Array.from({ length: 60 }, (_, i) => `客人${i},男,${1950 + i}-3-4 8:00`)
  await paste(page, ['姓名,性别,生日', ...many].join('\n'))
  await page.getByRole('button', { name: '确认导入 60 条' }).click()
  await expect.poll(async () => (await names(page))[0]).toBe('客人0')
  // Leaves time for a late scroll, which a check made at once would miss.
  await page.waitForTimeout(200)
  expect(await page.evaluate(() => scrollY)).toBeLessThan(200)

  // what was not imported is there for whoever pasted it, and for nobody else
  await present(page, 'u1')
  await openPaste(page)
  // The text is filled in but not confirmed: a draft must be kept even when the dialog is
  // cancelled.
  await page.locator('#b21-paste').fill(rows[1]!)
  const found: string[] = []
  // Each turn closes the open dialog, changes the user and opens the dialog again. So u2 is asked
  // first and finds nothing, then u1 finds the row that was left.
  for (const id of ['u2', 'u1']) {
    await answer(page, '取消')
    await present(page, id)
    found.push(await openPaste(page))
  }
  expect(found).toEqual(['', rows[1]])
  expect(pageErrors(page)).toEqual([])
})

test('who has said where all were born is not asked again when a column is read as something else', async () => {
  const page = await open({}, [])
  const rows = ['姓名,性别,生日,登记日', '李娜,女,1990-5-6 8:30,', '王强,男,1991-5-6 8:30,', '张芳,女,1993-5-6 8:30,']
  // The last line is a remark about everybody, not a person: three charts are counted in the end,
  // not four.
  await paste(page, [...rows, '都在乌鲁木齐'].join('\n'))
  await page.getByRole('button', { name: '都是' }).click()
  const preview = page.locator('#ad-msg')
  // Taking the meaning from the column makes the gender an open question. Once it is given back,
  // the count must return to three at once, without the place being asked for again.
  await preview.getByLabel('性别').selectOption('')
  await expect.poll(() => preview.locator('.asked').first().innerText()).toContain('性别')
  await preview.getByLabel('性别').selectOption('gender')
  await expect.poll(() => confirm(page).innerText()).toBe('确认导入 3 条')
  await confirm(page).click()
  await expect
    .poll(async () => (await stored(page)).map(({ prov, gender }) => [prov, gender]))
    .toEqual([0, 1, 0].map(gender => ['新疆', gender]))
})

test('a table that is imported once more completes those who are there, and tells what was not read', async () => {
  const page = await open({}, [])
  const people = ['林一,男,1988-11-23 14:20,VIP,朋友', '林二,女,1990-5-6 8:00,,同事']
  // Only name, gender and birth go in at first. The later workbook has tags and relations for the
  // same people, so there is something to complete.
  await paste(page, ['姓名,性别,生日', ...people.map(row => row.split(',').slice(0, 3).join())].join('\n'))
  await page.getByRole('button', { name: '确认导入 2 条' }).click()
  await expect.poll(async () => (await stored(page)).length).toBe(2)

  const head = ['姓名', '性别', '生日', '标签', '关系']
  const sheets = [
    { name: '客户', rows: [head, ...people.map(row => row.split(',')), ['林三', '男', '1991-7-8 9:00', '', '']] },
    {
      name: '价目',
      rows: [
        ['项目', '价格'],
        ['合婚', '100'],
      ],
    },
  ]
  const book = Buffer.from(xlsxBuild(sheets))
  await pick(page, 'a.xlsx', '', book)
  // 林三 is new; 林一 and 林二 are known by name and birth and merely gain what they lacked.
  await expect.poll(() => confirm(page).innerText()).toBe('导入 1 条，补全 2 条')
  const unread = page.locator('.sta details', { hasText: '价目' })
  // innerText leaves out what a closed details element hides, so it has to be opened before the
  // rows of the unread sheet can be checked.
  await unread.locator('summary').click()
  expect(await unread.innerText()).toContain('合婚 100')
  await confirm(page).click()
  await expect.poll(() => toast(page)).toBe('导入 1 条 · 补全 2 条 · 跳过 0 条 · 失败 0 条')
  const [one, two] = await stored(page)
  // The relation goes into a field of its own, the tag into the summary of the notes. 林二 has no
  // tag, so only the relation is checked there.
  expect(one).toMatchObject({ rel: '朋友', notes: { jian: { summary: '标签：VIP' } } })
  expect(two).toMatchObject({ rel: '同事' })

  await pick(page, 'a.xlsx', '', book)
  // Completing must not repeat itself: with the tags and relations stored, the same workbook has
  // nothing left to add.
  await expect.poll(() => confirm(page).innerText()).toBe('没有可导入的')
  expect(pageErrors(page)).toEqual([])
})

test('export, delete everything, import: the same charts in the same order, with their notes', async () => {
  const page = await open()
  const shown = await names(page)
  const save = async (kind: string) => {
    await page.locator('[data-tap=recMoreMenu]:visible').click()
    const saving = page.waitForEvent('download')
    await option(page, kind)
    const file = await saving
    return { name: file.suggestedFilename(), data: await bytes(file) }
  }
  const backup = await save('JSON 备份')
  expect(backup.name).toMatch(/^qingwu-wuxing-charts-export-\d{8}\.json$/)
  const sheet = await save('CSV 表格')
  // A chart without a date leaves the date columns empty and gives its pillars, each joined from
  // `gan` and `zhi` at the same position: 甲 and 子, 丙 and 寅, and so on. The line break in front
  // shows that the name opens the row.
  expect(sheet.data.toString()).toContain('\n首页,女,,,干支,,,,杭州,,甲子,丙寅,甲子,甲子,甲木,')

  const before = await stored(page)
  // by key: quick taps on one place are held to be double taps
  for (const { id } of before) {
    await tap(page, 'ppDelRecord', { id: String(id) })
    await page.locator('#ad-btns').getByRole('button', { name: '删除' }).press('Enter')
  }
  expect(await stored(page)).toEqual([])
  await pick(page, backup.name, 'application/json', backup.data)
  await page.getByRole('button', { name: '确认导入 3 条' }).click()
  await expect.poll(() => toast(page)).toBe('导入完成：新增 3 条')
  // The comparison covers ids, times of change, notes and order, so a restored backup may not
  // renumber or restamp anything.
  expect(await stored(page)).toEqual(before)
  expect(await names(page)).toEqual(shown)
  // When nothing is new, the toast comes without a preview to confirm.
  await pick(page, backup.name, 'application/json', backup.data)
  await expect.poll(() => toast(page)).toBe('导入完成：新增 0 条，跳过重复 3 条')

  // a colleague has the same people under other ids
  const theirs = before.map(chart => ({ ...chart, id: `${chart.id}x` }))
  await pick(page, 'theirs.json', 'application/json', Buffer.from(JSON.stringify(theirs)))
  await expect.poll(() => page.locator('#app-dialog').innerText()).toContain('其中 3 人你的记录里已经有了')
  await page.keyboard.press('Escape')

  // other versions may have kept a field in another way
  const old = { id: 'c1', name: 7, gender: '女', cal: 'solar', y: '1990', m: 5, d: 6, h: 8, place: 5, rels: 'x' }
  await pick(page, 'old.json', 'application/json', Buffer.from(JSON.stringify([old])))
  await expect.poll(() => page.locator('.came').innerText()).toMatch(/7\s+女 · 公历 1990-05-06 08:00$/)
  await page.keyboard.press('Escape')

  // the sheet, too, brings no chart twice
  await pick(page, sheet.name, 'text/csv', sheet.data)
  await expect.poll(() => confirm(page).innerText()).toBe('没有可导入的')
  expect(pageErrors(page)).toEqual([])
})

test('a backup that was cut off on its way, or pasted as a text, brings its charts with their notes', async () => {
  const text = JSON.stringify(CHARTS, null, 2)
  const page = await open({}, [])
  // The cut falls inside the third chart, right before its name, so the first two objects are
  // complete and can be rescued.
  await pick(page, 'half.json', 'application/json', Buffer.from(text.slice(0, text.indexOf('首页'))))
  await expect.poll(() => page.locator('#app-dialog').innerText()).toContain('这份备份不完整')
  await page.getByRole('button', { name: '确认导入 2 条' }).click()
  await expect.poll(() => stored(page)).toEqual(CHARTS.slice(0, 2))
  // Now the whole text is pasted. Two of its charts are stored already, which leaves one.
  await paste(page, text)
  await page.getByRole('button', { name: '确认导入 1 条' }).click()
  await expect.poll(() => stored(page)).toEqual(JSON.parse(text))
  expect(pageErrors(page)).toEqual([])
})

test('a template comes back filled in, and files that are no tables are refused', async () => {
  const page = await open()
  await page.locator('[data-tap=recMoreMenu]:visible').click()
  await option(page, '导入')
  const saving = page.waitForEvent('download')
  await option(page, '下载 Excel 模板')
  const template = await bytes(await saving)
  const { sheets } = await readXlsx(template)
  expect(sheets[0]!.rows).toHaveLength(8)
  // One person is added below the template's own rows. Two of those are examples, so the summary
  // counts 1 + 2 = 3, and the other rows are not taken for people.
  const filled = xlsxBuild([{ rows: [...sheets[0]!.rows, ['林一', '男', '1988-11-23', '辰时', '四川 成都']] }])
  // The ending is in capitals and must be understood all the same.
  await pick(page, '客户.XLSX', '', Buffer.from(filled))
  await expect.poll(() => page.locator('.sum').innerText()).toMatch(/^共 3 条.*可导入 1（1 条需核对）.*示例 2$/s)
  await page.keyboard.press('Escape')

  // Each file fails in its own way: an old format, control characters instead of text, two letters
  // that begin like a zip archive, and valid JSON without a chart. A string in the last column has
  // to occur in the toast; a pattern is matched.
  for (const [name, data, words] of [
    ['旧.xls', 'x', '老的 .xls 格式读不了：请在 Excel 里另存为 .xlsx 或 CSV'],
    ['图.txt', '\u0000\u0001', '导入失败：文件格式不正确'],
    ['坏.xlsx', 'PK', '读不了这个 Excel 文件：请另存为 .xlsx 或 CSV 再试'],
    ['合盘.json', '{"list":[]}', /^没有识别出记录/],
    ['空.json', '[]', /^没有识别出记录/],
  ] as const) {
    await pick(page, name, '', Buffer.from(data))
    await expect.poll(() => toast(page)).toMatch(words)
  }
  expect(await stored(page)).toHaveLength(3)
  expect(pageErrors(page)).toEqual([])
})

test('in the native app a file goes through the share sheet; closing that ends it', async () => {
  // The bridge answers the writing of the file with an address, and the same address must then be
  // handed to the share sheet.
  const page = await open({ bridge: { answers: { 'Filesystem.writeFile': { uri: 'file://a' } } } })
  let downloads = 0
  page.on('download', () => downloads++)
  const save = async (kind: string) => {
    await page.locator('[data-tap=recMoreMenu]:visible').click()
    await option(page, kind)
  }
  await save('JSON 备份')
  // Other plugins may be called as well, so only the calls for files and sharing are counted.
  const calls = async () => (await bridgeCalls(page)).filter(([plugin]) => /Filesystem|Share/.test(plugin))
  await expect.poll(calls).toHaveLength(2)
  const [file, sheet] = (await calls()).map(([, , given]) => given as Record<string, unknown>)
  expect(JSON.parse(String(file!.data))).toEqual(await stored(page))
  expect(sheet).toMatchObject({ title: '青梧道 · 排盘记录（备份）', files: ['file://a'] })

  // Replaces `share` on the existing plugin object by one that fails as if the sheet had been
  // closed.
  await page.evaluate(() => {
    const { Share } = (window as unknown as { Capacitor: { Plugins: Record<string, object> } }).Capacitor.Plugins
    Object.assign(Share!, { share: () => Promise.reject(new Error('Share canceled')) })
  })
  await save('CSV 表格')
  // Two calls from the first export and one more for writing the file. The replaced `share` does
  // not add to the record.
  await expect.poll(calls).toHaveLength(3)
  // Gives a wrong message or a fallback download time to appear before both are counted.
  await page.waitForTimeout(200)
  expect([downloads, await page.locator('#app-toast.show').count()]).toEqual([0, 0])
})

test('a double hour is the hour pillar of the chart, wherever somebody was born', async () => {
  const page = await open({}, [])
  // The first two give a double hour, which must stay as it was said. The third gives a clock
  // time: 7:00 would begin 辰, but the chart goes by the sun in 成都, far west of the zone's
  // meridian, and arrives at 卯.
  const born = ['林一 女 1990年5月6日辰时 成都', '林二 男 1988年7月1日丑时 乌鲁木齐', '林三 女 1980年5月6日 7:00 成都']
  await paste(page, born.join('\n'))
  await page.getByRole('button', { name: '确认导入 3 条' }).click()
  // The last character in a row of the list is the branch of the hour.
  const hours = () =>
    page.locator('.screen.active .rec-row').evaluateAll(rows => rows.map(row => row.textContent!.slice(-1)))
  await expect.poll(hours).toEqual([...'辰丑卯'])
})

test('what a text leaves open is asked, and one tap answers it', async () => {
  const page = await open({}, [])
  // Each line leaves one thing open: the gender is missing, 05/03 can be March or May, half past
  // twelve at night can belong to either day, and the place is a hospital, not a city.
  await paste(
    page,
    '林一 1988-11-23 14:20 成都\n林二 女 05/03/1990 8:00 成都\n林三 男 1990年5月6日晚上12点半 成都\n林四 男 1991年5月6日9点 沙田威爾斯醫院',
  )
  await expect.poll(() => confirm(page).innerText()).toBe('先选一下上面的')
  const asked = page.locator('.asks')
  // Matched exactly, because answers as short as 是 could also be part of a longer label.
  const choose = (name: string) => asked.getByRole('button', { name, exact: true }).click()
  await choose('女')
  await choose('3月5日')
  // Two of four people are settled, and they can be imported while the others still wait for an
  // answer.
  await expect.poll(() => confirm(page).innerText()).toBe('确认导入 2 条')
  await choose('5月7日 00:30')
  await choose('是')
  // what was answered is no longer the matter with anybody
  await expect.poll(() => page.locator('.came .why').count()).toBe(0)
  // a changed mind, and a way back: the answers are still there
  await choose('男')
  await page.keyboard.press('Escape')
  await page.locator('[data-tap=recMoreMenu]:visible').click()
  await option(page, '导入')
  await option(page, '粘贴文本')
  await confirm(page).click()
  await expect.poll(() => confirm(page).innerText()).toBe('确认导入 4 条')
  await confirm(page).click()
  await expect.poll(() => toast(page)).toBe('导入 4 条 · 跳过 0 条 · 失败 0 条')
  const all = await stored(page)
  expect(all.map(({ name, gender, y, m, d, h, mi, prov }) => [name, gender, y, m, d, h, mi, prov].join(' '))).toEqual([
    '林一 1 1988 11 23 14 20 四川',
    '林二 0 1990 3 5 8 0 四川',
    '林三 1 1990 5 7 0 30 四川',
    '林四 1 1991 5 6 9 0 香港',
  ])
  expect(pageErrors(page)).toEqual([])
})

test('more charts than the device can hold are refused before they are imported', async () => {
  const page = await open({}, [])
  // Browsers commonly allow about five million characters, so this leaves room for some charts but
  // not for three thousand.
  await page.evaluate(() => localStorage.setItem('other', 'x'.repeat(4_900_000)))
  const rows = Array.from({ length: 3000 }, (_, i) => `林${i},男,19${50 + (i % 50)}-11-23 14:20,浙江 杭州`)
  await pick(page, 'a.csv', 'text/csv', Buffer.from(['姓名,性别,生日,籍贯', ...rows].join('\n')))
  const room = page.locator('#b21-room')
  await expect.poll(() => room.innerText()).toMatch(/^这台设备存不下 3000 条，大约还能放 \d+ 条/)
  expect(await confirm(page).isDisabled()).toBe(true)
  // Finding out how much room there is must leave nothing behind under this key.
  expect(await page.evaluate(() => localStorage.getItem('qw_import_room'))).toBe(null)
})

test('a full storage stores nothing and says so', async () => {
  const page = await open()
  await paste(page, '林一 男 1988-11-23 14:20 成都')
  // Done after the preview was requested, so that what fails is the storing of the chart. The
  // prototype is changed, which covers localStorage and sessionStorage alike.
  await page.evaluate(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('full', 'QuotaExceededError')
    }
  })
  await page.getByRole('button', { name: '确认导入 1 条' }).click()
  await expect.poll(() => page.locator('#ad-title').innerText()).toBe('本机存储已满')
  expect(await page.locator('#app-toast.show', { hasText: '导入' }).count()).toBe(0)
  // The three old charts must still be readable: a failed write may not cost what was there.
  expect(await stored(page)).toHaveLength(3)
})

test('thousands of rows show how far they are, can be stopped, and leave the page usable', async () => {
  // the pauses between two slices of the work are long here, however fast the machine is
  const page = await open({
    before: () => {
      const wait = window.setTimeout
      // Timers without a delay, or with a delay of 0, take 200 ms; others keep their own. The
      // event `hurry` puts the real function back.
      window.setTimeout = ((done: () => void, ms?: number) => wait(done, ms || 200)) as typeof window.setTimeout
      window.addEventListener('hurry', () => {
        window.setTimeout = wait
      })
    },
  })
  const rows = Array.from({ length: 8000 }, (_, i) => [`林${i}`, '男', `19${50 + (i % 50)}-11-23 14:20`, '浙江 杭州'])
  const book = Buffer.from(xlsxBuild([{ rows: [['姓名', '性别', '生日', '籍贯'], ...rows] }]))
  await pick(page, 'a.xlsx', '', book)
  await expect.poll(() => confirm(page).innerText()).toMatch(/^正在识别 \d+%$/)
  await page.getByRole('button', { name: '取消' }).click()
  // Counted at once and without polling: the dialog must be gone as soon as the click is done, not
  // when the work has run out.
  expect(await page.locator('#app-dialog.show').count()).toBe(0)
  await page.evaluate(() => window.dispatchEvent(new Event('hurry')))
  await pick(page, 'a.xlsx', '', book)
  await expect.poll(() => confirm(page).innerText()).toBe('确认导入 8000 条')
  await confirm(page).click()
  await expect.poll(() => toast(page)).toBe('导入 8000 条 · 跳过 0 条 · 失败 0 条')
  // 3 + 8000: the run that was stopped has added nothing.
  expect(await stored(page)).toHaveLength(8003)
})
