/** What stands beside a birth neither moves it nor is taken for it; what tells it in another way is read. */
import { expect, test } from 'vitest'
import { analyze, type ImportRow } from '../../archive/import/analyze.ts'
import { importDeps, loadPlaceTables, loadReader } from './services.ts'

// Both loads must be finished before a test runs, for `analyze` is called without `await` and
// hands its rows back at once. Awaiting them at the top of the module also holds back the tables
// below until then.
await Promise.all([loadPlaceTables(), loadReader()])

/**
 * Boils a row down to one short line, so that a table can hold a whole answer as text: day, time,
 * place, then what is asked. 闰4-9 of 1982 at 8:00 becomes `L1982-4x-9 8:0`, with `L` for lunar and
 * `x` for a leap month. The name and the sex are left out, and so need tests of their own further
 * down.
 */
const told = ({ rec, issues }: ImportRow) => {
  // A row without a record throws here, which fails its case. The default for `place` lets the
  // `split` below work on a birth without one.
  const { cal, gan, zhi, y, m, leap, d, h, mi, hu, place = '' } = rec!
  // For a birth told by pillars, stems and branches are paired by index and run together: 丁 with
  // 巳, 乙 with 巳, 庚 with 子 and 己 with 卯 give 丁巳乙巳庚子己卯. Months and days are not padded, so an
  // expected day reads `1990-5-6`.
  const day = cal === 'ganzhi' ? gan!.map((stem, i) => stem + zhi![i]!).join('') : `${y}-${m}${leap ? 'x' : ''}-${d}`
  // Only issues that offer ways to choose from are named; one without them leaves no trace here,
  // so a line without codes does not prove that `issues` is empty. For `time_amb` the hours on
  // offer are added, with `?` for a way that has none: 4, 5 or unknown gives `time_amb 4,5,?`.
  const asked = issues.flatMap(({ code, ways }) =>
    !ways ? [] : code === 'time_amb' ? `${code} ${ways.map(({ time }) => time?.h ?? '?').join()}` : code,
  )
  // The mark for an unknown hour goes first, since the record may hold an hour all the same. The
  // comparison with `undefined` keeps midnight, as in `0:30`, where a plain truth test would lose
  // it. Minutes are not padded either: 8:05 pm is `20:5`.
  const time = hu ? '?' : h === undefined ? '' : `${h}:${mi}`
  // A place that the table lacks is shown in brackets as it was found in the text, and takes the
  // room of the record's own place. Only the first such issue counts.
  const lacking = issues.find(({ code }) => code === 'place_unknown')
  // Of a place just the part before the first `|` is compared. Empty parts are dropped before
  // joining, so a birth without a place leaves no double space. The codes keep the order of
  // `issues`, and an expected line has to name them in that order, as in `gender_default time_amb
  // 9,20,?`.
  return [cal === 'lunar' ? `L${day}` : day, time, lacking ? `(${lacking.v})` : place.split('|')[0], ...asked]
    .filter(Boolean)
    .join(' ')
}

// Each case is a text about one person and the line that `told` makes of it; the text is also the
// title of the test. Cases often stand in pairs that differ in little, so a change that mends one
// may break its neighbour: 王明晚上9点 is a time in the evening, while 明早10点给您打电话 is an appointment and
// leaves the hour at `?`. Some results are reckoned: year 85 counted from 1911 is 1996, and 8:00
// by the clock of Xinjiang is 10:00. At 23:30 those two hours would lead into the next day, so the
// time stays as written and `left_over` is asked.
test.each([
  // the evening of the next sentence
  ['女 1990年5月6日 7:20\n晚上再聊', '1990-5-6 7:20'],
  ['李娜 女 1992-7-8 8:30 晚上给您打电话', '1992-7-8 8:30'],
  ['Tom, male, 6 May 1990 7:20, good night!', '1990-5-6 7:20'],
  ['何梅 女 1990年5月6日 7:20 晚上生的', '1990-5-6 19:20'],
  // appointments
  ['陈静 女 1990年5月6日 生辰不知道 明早10点给您打电话', '1990-5-6 ?'],
  ['Emma, female, 3 May 1991, can we talk at 3pm tomorrow?', '1991-5-3 ?'],
  ['何一 男 2021年8月18日 星期三 9:08', '2021-8-18 9:8'],
  ['女 1990年5月6日 周日10点到', '1990-5-6 ?'],
  ['Tom, male, 3 May 1990. See you on Friday at 4pm', '1990-5-3 ?'],
  // …and names that end or begin like one
  ['男 1990年5月6日 王明晚上9点', '1990-5-6 21:0'],
  ['周一鸣 晚上8点 1990年5月6日 男', '1990-5-6 20:0'],
  ['王明晚8点 1990年5月6日 男', '1990-5-6 20:0'],
  // ages and feasts
  ['我今年四十七了属羊，三月十五早上八点生，男', 'L1979-3-15 8:0'],
  ['李勇 男 属兔 39岁 农历三月初五 午时', 'L1987-3-5 11:0'],
  ['王丽，女，属蛇，36岁，1月5日早上8点', '1990-1-5 8:0 year_amb'],
  ['Tom, male, aged 35, year of the sheep, born 5 August at 8am', '1991-8-5 8:0'],
  ['张三 男 1990.5.6 早上8点 36岁 属马', '1990-5-6 8:0'],
  ['王芳 女 1990年除夕 晚上8点', 'L1990-12-30 20:0 year_amb'],
  ["Amy female born Chinese New Year's Eve 2004 at 8pm", 'L2004-12-30 20:0 year_amb'],
  ['女儿刚满月，11月20号早上4点44分生的', '2026-11-20 4:44 year_amb'],
  ['男，31岁，10月17号生日，早上9点', '1995-10-17 9:0 year_amb'],
  ['Kate, female, born on Boxing Day 1991 at 4.10pm', '1991-12-26 16:10'],
  ['1985年元旦那天早上七点生的，男', '1985-1-1 7:0'],
  ['1980年中秋节后一天，就是农历八月十六，女，上午九点', 'L1980-8-16 9:0'],
  // a day that is told from the one on which somebody writes
  ['昨天下午三点二十生的儿子，七斤整', '2026-12-23 15:20 date_which'],
  ['小张 2026/3/5 14:22\n老师，我女儿昨晚8点20生的\n李老师 2026/3/5 14:30\n恭喜恭喜', '2026-3-4 20:20 date_which'],
  ['Baby Isla was born yesterday at 9.20pm, a girl, 3.4kg', '2026-12-23 21:20 date_which'],
  ['昨天加的您，我是1990年4月5日早上8点生的，女', '1990-4-5 8:0'],
  // years that count from 1911, or may do so
  ['張家豪 男 0850617 1425', '1996-6-17 14:25'],
  ['王小美 女 080.02.28 早上8點', '1991-2-28 8:0'],
  ['李大為 男 85.3.2 早上9點', '1996-3-2 9:0 year_amb'],
  ['張偉 男 工號0850617 2001年3月4日 早上9點', '2001-3-4 9:0'],
  ['許美 女 1982-闰4-9 8:00', 'L1982-4x-9 8:0'],
  ['刘久久 男 二〇〇一年九月九日九时零九分', '2001-9-9 9:9'],
  ['老公屬雞 58年農曆八月二十 早上六點', 'L1969-8-20 6:0'],
  ['81年次 女生 國曆10月5日 晚上11點20分生', '1992-10-5 23:20'],
  ['二00八年六月十二号早上八点四十，男孩', '2008-6-12 8:40'],
  // days of which something else is said
  ['邓丽华 女 1960.5.8 丑时 退休 高血压 女儿离婚', '1960-5-8 1:0'],
  ['身份证上是1975年3月12日，实际是农历1974年十二月二十，男，早上五点', 'L1974-12-20 5:0'],
  ['2025年8月3日早上8点预产期，女宝', '2025-8-3 8:0 date_which'],
  ['张三 男 2030年5月1日 8点', '2030-5-1 8:0 date_which'],
  ['Ana Cruz, babae, March 3 1990, 7 ng gabi', '1990-3-3 19:0'],
  ['我女，1990年5月6日早上8点。我们2018年10月3日在一起的', '1990-5-6 8:0'],
  ['男 身份证上1988年8月18日，其实是7月8日，下午1点', '1988-7-8 13:0'],
  ['男，真实生日1990年5月6日早上8点，身份证写的1990年8月1日', '1990-5-6 8:0'],
  ['女 1989年1月，农历腊月初八 早上8点', 'L1988-12-8 8:0'],
  ['男 1991年2月15日 大年初一 早上9点', '1991-2-15 9:0'],
  ['宝宝2024年3月5日早上8点进产房，中午12点10分出生，男', '2024-3-5 12:10'],
  // on lamps in temples most days are lunar
  ['信女王秀英 民國45年8月3日辰時建生', '1956-8-3 7:0 cal_amb'],
  ['外婆己巳年五月二十七生的，辰时，今年97岁', 'L1989-5-27 7:0 year_amb'],
  ['生日：1963年4月2日，5点。姓名：彭秀兰。性别：女。住址：长沙市。出生地：湘潭市。', '1963-4-2 5:0 湘潭'],
  ['Name: Ann Lee\nSex: F\nDate of birth (dd/mm/yyyy): 03/06/1972\nTime: 10:25 PM', '1972-6-3 22:25'],
  ['Name: Ann Lee\nSex: F\nDate of birth (mm/dd/yyyy): 03/06/1972\nTime: 10:25 PM', '1972-3-6 22:25'],
  ['Tom, male, 3 May 1990, 8am, Paris. I moved to London in 2015.', '1990-5-3 8:0 法国·巴黎'],
  // places that the table lacks
  ['Tom, male, 3 May 1990 8:15am, Portland, Oregon', '1990-5-3 8:15 (Portland)'],
  ['Sue, female, born 4 June 1985 at 7:10am in Leeds, now in London', '1985-6-4 7:10 (Leeds)'],
  ['Rohan, male - 19/01/1993 - 18:45 - Jaipur', '1993-1-19 18:45 (Jaipur)'],
  ['张伟，男，1985年3月2日上午9点，生于奎屯镇', '1985-3-2 9:0 (奎屯镇)'],
  ['李梅 女 1990年5月6日 早上8点 英国利兹', '1990-5-6 8:0 (英国利兹)'],
  ['古力 男 1979/06/03 15:15 新疆伊犁', '1979-6-3 15:15 伊宁'],
  // of two hours, either may be theirs
  ['女 1990年5月6日 早上4点或者5点', '1990-5-6 4:0 time_amb 4,5,?'],
  ['女 1990年5月6日 早上4、5点', '1990-5-6 4:0 time_amb 4,5,?'],
  ['老公李明晚上8点 我早上9点 都是1990年5月6日', '1990-5-6 9:0 gender_default time_amb 9,20,?'],
  ['my sister is 1998 leap 5th month, 9th day on the chinese calendar, 8am', 'L1998-5x-9 8:0'],
  // years that are reckoned, and a month that nobody has in the sun's calendar
  ['My girl turns 16 on 9 June 2027, she was born at 8:05 pm', '2011-6-9 20:5'],
  ['外甥是去年八月十六酉时生的，起个名', 'L2025-8-16 17:0 date_which'],
  ['男 1976年冬月11号 晚上8点20', 'L1976-11-11 20:20'],
  // of two months with one number
  ['爷爷1938年农历七月二十，辰时，是第一个七月还是闰七月没人记得', 'L1938-7-20 7:0 date_which'],
  ['男，1990年农历五月初三，那年闰五月，我是前一个五月的，早上七点', 'L1990-5-3 7:0'],
  // who writes so depends on where they are
  ['My husband Greg was born in Houston, Texas, 06/09/1979, 11:20 PM', '1979-6-9 23:20 美国·休斯顿'],
  ['Jim, male, born in London on 06/09/1979, 11:20 PM', '1979-6-9 23:20 英国·伦敦 date_amb'],
  // what is no name, and a whole one
  ['云南 1988年9月9日 下午5点 女', '1988-9-9 17:0'],
  ['女 1990年5月6日 早上8点 晚安', '1990-5-6 8:0'],
  ['born 1993-06-15T08:30, female, London', '1993-6-15 8:30 英国·伦敦'],
  ['Christian D. Ramos, male, born 3 May 1990, 8 am, Manila', '1990-5-3 8:0 菲律宾·马尼拉'],
  // how they celebrate need not be how they write
  ['男，1988年5月6日早上八点，平时过农历', 'L1988-5-6 8:0 cal_amb'],
  // how programs write a day without a time
  ['张三 男 1993/4/6 0:00:00', '1993-4-6 ?'],
  ['鄭雅文/女/81.11.07/申時/台中', '1992-11-7 15:0 台中 year_amb'],
  // midnight goes through 子
  ['李娜 女 1990年5月6日凌晨子时', '1990-5-6 0:0'],
  ['李娜 女 1990年5月6日 夜子时', '1990-5-6 23:0'],
  ['李娜 女 1990年5月6日 子时', '1990-5-6 23:0 zi_amb'],
  ['李娜 女 1990年5月6日晚上11点半（晚子时）', '1990-5-6 23:30'],
  ['李娜 女 1990年5月6日 0:30（早子时）', '1990-5-6 0:30'],
  ['李娜 女 1990年5月6日 夜里12点半（早子时）', '1990-5-6 0:30'],
  ['李娜 女 1990年5月6日 23:30（早子时）', '1990-5-6 0:0 time_amb 0,23,?'],
  ['李娜 女 1990年5月6日晚8.30', '1990-5-6 20:30'],
  ['李娜 女 1992年3月4日 晚上8:30A型血', '1992-3-4 20:30'],
  // a double hour tells the half of the day
  ['李娜 女 1990年5月6日 酉时6点10分 杭州', '1990-5-6 18:10 杭州'],
  ['李娜，女，1990年5月6日，3点半申时', '1990-5-6 15:30 time_amb 15,?'],
  ['女 1993年五月初六 子时 奶奶说是半夜十二点二十，过了十二点', 'L1993-5-6 0:20'],
  ['male, 3 March 1990, 4 or 5 in the morning', '1990-3-3 4:0 time_amb 4,5,?'],
  // a span that is a double hour
  ['Ray, male, 9 March 1950, some time between 5 and 7 in the morning', '1950-3-9 5:0'],
  ['Ida, female, 2 June 1971, between 11am and 1pm', '1971-6-2 11:0'],
  ['我姐1988年2月6号生，时间在凌晨3点和5点之间', '1988-2-6 3:0'],
  ['女，1990年3月4日晚上生的，大概是7点到9点', '1990-3-4 19:0'],
  ['女 1993年2月1日 晚上11点到1点', '1993-2-1 23:0 zi_amb'],
  // columns whose headers ask
  ['Name,Sex,Birthday,What time were you born?\nAnn Hill,F,1990-05-06,8:30', '1990-5-6 8:30'],
  ['姓名,性别,出生日期,生下来那会儿\n王敏,女,1990-05-06,8:30', '1990-5-6 ? left_over'],
  // places
  ['王芳 女 1990年5月6日 8点 现居上海 出生江西九江', '1990-5-6 8:0 九江'],
  ['黃家明 男 1988年3月5日 上午10點 九龍', '1988-3-5 10:0 香港'],
  ['张军 男 1988年3月5日 10点 四川九龙', '1988-3-5 10:0 甘孜·康定'],
  ['表妹97年正月初六早晨五点来钟，滨州的', 'L1997-1-6 5:0 滨州'],
  ['Ann, female, 13 Aug 1993, 1:30 pm, Miami FL', '1993-8-13 13:30 美国·迈阿密'],
  ['Ben, male, 2 June 1984, 9:25 am, London Ontario', '1984-6-2 9:25 (London Ontario)'],
  ['我老公88年10月5号生的，晚上十点四十，他是温州瑞安的，也在那儿出生', '1988-10-5 22:40 温州'],
  // …which were not understood, and are asked about
  ['大女 2007年1月31日 11:48am\n係沙田威爾斯親王醫院', '2007-1-31 11:48 place_left'],
  ['我女，1994年1月15日，早7点55，现在上海工作', '1994-1-15 7:55'],
  ['Hi Florence, my son Jack was born 3 May 1990 at 8 am. Should he move to Paris?', '1990-5-3 8:0'],
  ['女，1990年5月3日早上8点，男朋友在西安', '1990-5-3 8:0 place_left'],
  ['李娜 女 1990年5月6日 8点 什么时候能在上海买房', '1990-5-6 8:0'],
  ['王强 男 1985年6月7日 9点 适合去北京还是上海', '1985-6-7 9:0'],
  ['Maria, female, born 30 Nov 1983 at 3am in Iloilo, caregiver in Taipei now', '1983-11-30 3:0 (Iloilo)'],
  ['林浩然，男，1997年7月1日香港回归那天早上8:08，生在珠海', '1997-7-1 8:8 珠海'],
  [
    'female, born in Toronto 5 Sept 1976 at 6:20, not sure if morning or evening',
    '1976-9-5 6:20 加拿大·多伦多 time_amb 6,18',
  ],
  // …but for what stands in columns of something else
  ['姓名,性别,生日,现居地,工作单位,备注\n林一,女,1990-05-06 8:30,上海,北京烤鸭店,老公在深圳', '1990-5-6 8:30'],
  ['姓名：林一\n性别：女\n生日：1990-05-06 8:30\n工作单位：北京烤鸭店', '1990-5-6 8:30'],
  ['姓名,性别,生日\n林一,女,1990-05-06 8:30 上海', '1990-5-6 8:30 place_left'],
  // …and in sentences about something else
  ['Sam, male, born Oct 11 1990 at 7:15 am. We met in London.', '1990-10-11 7:15 place_left'],
  ['Sam, male, born Oct 11 1990 at 7:15 am, studied in New York', '1990-10-11 7:15 place_left'],
  ['Sam, male, born Oct 11 1990 at 7:15 am. His wife is from Toronto.', '1990-10-11 7:15 place_left'],
  ['Is Dubai good for me? Sam, male, Oct 11 1990 7:15 am, Amman', '1990-10-11 7:15 约旦·安曼'],
  ['林一，女，1990年5月6日早上8點，在臺北唸書', '1990-5-6 8:0 place_left'],
  ['林一，女，1990年5月6日早上8點，先生在東京', '1990-5-6 8:0 place_left'],
  ['林一，女，1990年5月6日早上8点，在广州开店，湛江人', '1990-5-6 8:0 湛江'],
  // …but not in few words
  ['Sam, male, 1990-10-11 7:15, at Mercy Hospital in Boston', '1990-10-11 7:15 美国·波士顿'],
  ['Sam, male, 1990-10-11 7:15\nthanks a lot\nLondon', '1990-10-11 7:15 英国·伦敦'],
  ['林一，女，1990年5月6日早上8点，在杭州妇保院', '1990-5-6 8:0 杭州'],
  ['张伟 男 1990年5月6日早上8点，在北京协和，祖籍杭州', '1990-5-6 8:0 北京'],
  ['张伟 男 1990年5月6日早上8点，在北京协和读博，祖籍杭州', '1990-5-6 8:0 杭州'],
  ['张伟 男 1990年5月6日早上8点，医生，在北京协和，祖籍杭州', '1990-5-6 8:0 杭州'],
  ['Emma, female, 4 July 1997, 2:57 pm, at home in Denver. Parents: Boston', '1997-7-4 14:57 美国·丹佛'],
  ['Emma, female, 4 July 1997, 2:57 pm, home in Denver', '1997-7-4 14:57 place_left'],
  ['Ann, female, 4 June 1930, 8 am. Died 3 May 2001, at home in London', '1930-6-4 8:0 place_left'],
  // …without a label of their own
  ['姓名：赵倩，性别：女，生日：1983年2月14日 7:15，成都', '1983-2-14 7:15 成都'],
  ['坐标：成都 女 1983年2月14日 7:15', '1983-2-14 7:15 成都'],
  ['Name: Ann Hill\nSex: F\nDOB: 14 Feb 1983\nborn at 9:15 pm in London', '1983-2-14 21:15 英国·伦敦'],
  ['王小美，女，1990年5月6日8點生於烏魯木齊', '1990-5-6 8:0 乌鲁木齐'],
  ['小兒於2024年8月9日早上7點20分在台中出生，想請老師取名', '2024-8-9 7:20 台中'],
  ['我在成都出生，现在住上海，女，1994年4月2日早上8点', '1994-4-2 8:0 成都'],
  ['男 1990年3月3日下午3点，我妈回四川乐山生的我', '1990-3-3 15:0 乐山'],
  ['名字,性别,生日,几点,在哪出生,现在住哪\n冯刚,男,1986.5.9,下午3点,岳阳,深圳', '1986-5-9 15:0 岳阳'],
  ['姓名:唐欣 性别:女 生日:1987-11-3 9:05 出生地:南京(现居上海)', '1987-11-3 9:5 南京'],
  // …and the clock of all China, which is none
  ['雪莲 女 1987年5月3日 北京时间早上9点 和田', '1987-5-3 9:0 和田'],
  ['Wang Min, female, 6 May 1990, 8:30 am Beijing time', '1990-5-6 8:30'],
  ['张三 男 1990年5月6日 出生地北京时间8:30', '1990-5-6 8:30 北京'],
  ['张三 男 1990年5月6日 生于北京时间不详', '1990-5-6 ? 北京'],
  // …and that of Xinjiang, two hours behind it
  ['古丽 女 1990年5月6日早上8点（新疆时间）喀什', '1990-5-6 10:0 喀什'],
  ['古丽 女 1990年5月6日 烏魯木齊時間下午3點半', '1990-5-6 17:30'],
  ['古丽 女 1990年5月6日 晚上11点半，新疆时间', '1990-5-6 23:30 left_over'],
  ['古丽 女 1995年6月2日 生于新疆时间早上8点', '1995-6-2 10:0'],
  ['姓名：古丽\n性别：女\n生日：1990年5月6日\n新疆时间：8:30', '1990-5-6 10:30'],
  // pillars with a remark behind them, and as they stand in a chart
  ['坤造 丁巳 乙巳 庚子 己卯\n庚金弱，戊申运发财，己酉运买房', '丁巳乙巳庚子己卯'],
  ['【笔记】癸酉 乙卯 丁亥 辛丑 女\n护士，2020年结婚', '癸酉乙卯丁亥辛丑'],
  ['时 日 月 年\n丙 甲 戊 庚\n寅 午 寅 申\n乾造，问婚姻', '庚申戊寅甲午丙寅'],
  // no word tells the sex
  ["Lucy, b'day 13 Sept 1982, 5am", '1982-9-13 5:0 gender_default'],
  ['From: Lucy Hall\nSent: 6 May 2024 14:20\nSubject: chart\n\nAnna, female, born 3 June 1999 at 8am', '1999-6-3 8:0'],
])('%s', (text, expected) => {
  // Today is set to 24 December 2026, since months count from 0 here, and it comes after the
  // spread so that it wins. Without a fixed day the cases that count from it would change their
  // answers: "yesterday" has to be 2026-12-23, and somebody of 31 with a birthday in October has
  // to be born in 1995.
  const deps = { ...importDeps(), now: new Date(2026, 11, 24).getTime() }
  // The expected line is wrapped in a list, so a case also fails when a second person is read out
  // of the text, or none.
  expect(analyze(text, deps).rows.map(told)).toEqual([expected])
})

// Here a text tells of several people, and the expected lines stand in the order of the rows. Much
// of it is about who gets a place: 都是在大连出生 gives it to both brothers, but a bare 喀什 at the end
// goes to the last person, and the one before is asked with `place_left`. Ages that somebody will
// reach are reckoned from the year named in the text, not from today: turning 5 in 2027 means
// 2022, turning 3 means 2024.
test.each([
  ['哥哥1990年2月11日10点，弟弟1993年12月24日晚上7点，都是在大连出生', ['1990-2-11 10:0 大连', '1993-12-24 19:0 大连']],
  ['爸1960年3月2日8点，妈1962年5月6日9点，现在都在北京', ['1960-3-2 8:0', '1962-5-6 9:0']],
  [
    '姐姐1990年2月11日10点，邵阳人。姐夫1988年12月24日晚上7点，他也是邵阳的',
    ['1990-2-11 10:0 邵阳', '1988-12-24 19:0 邵阳'],
  ],
  // a place that is told once may be that of all
  [
    '爸爸1970年3月3日早上8点，妈妈1972年5月15日中午12点，都是阳历，喀什',
    ['1970-3-3 8:0 place_left', '1972-5-15 12:0 喀什'],
  ],
  [
    '爸爸 1970年3月3日 早上8点\n妈妈 1972年5月15日 中午12点\n地点：喀什',
    ['1970-3-3 8:0 place_left', '1972-5-15 12:0 喀什'],
  ],
  [
    '老公 1983年1月2日 7:30 西安\n儿子 2010年5月6日 9:10 也是在西安',
    ['1983-1-2 7:30 西安', '2010-5-6 9:10 place_left'],
  ],
  // …and that of one where each tells their own
  [
    '张三，男，1990年5月6日8点，杭州，李四，女，1992年7月8日9点，王五，男，1993年7月8日9点，成都',
    ['1990-5-6 8:0 杭州', '1992-7-8 9:0', '1993-7-8 9:0 成都'],
  ],
  [
    '姓名：张伟\n性别：男\n生日：1990-3-3 8:00\n\n姓名：李丽\n性别：女\n生日：1992-5-15 12:00\n出生地：成都',
    ['1990-3-3 8:0', '1992-5-15 12:0 成都'],
  ],
  // the day of another year, and years that are reckoned for each
  ['姐姐09年1月8日8点，弟弟2013年同一天晚上6点', ['2009-1-8 8:0', '2013-1-8 18:0']],
  [
    'My daughter turns 5 on 3 March 2027 at 8 am and my son turns 3 on 9 April 2027 at 9 pm',
    ['2022-3-3 8:0', '2024-4-9 21:0'],
  ],
  [
    'Twins! Boy first: Noah, 12:52 pm, then girl: Ruby, 12:58 pm. Both 14 June 2023, Brisbane.',
    ['2023-6-14 12:52 place_left', '2023-6-14 12:58 place_left'],
  ],
  [
    'Dad, 9 Sept 1979, 7am, Cape Town. Wife: Feb 22nd 1981, 3:10pm, Durban. Liam, June 1st 2010, 12:05 pm, and Noah, Oct 30th 2013, 9:48 pm, both born in London',
    [
      '1979-9-9 7:0 南非·开普敦',
      '1981-2-22 15:10 (Durban)',
      '2010-6-1 12:5 英国·伦敦 gender_default',
      '2013-10-30 21:48 英国·伦敦 gender_default',
    ],
  ],
  // a sentence above people is no header, and one above headers no person
  [
    '想請老師合八字，謝謝\n新郎：張家豪，1992年10月10日，下午3點，高雄\n新娘：林怡君，1994年2月14日，下午4點10分，台南',
    ['1992-10-10 15:0 高雄', '1994-2-14 16:10 台南'],
  ],
  [
    '群里接龙的，帮忙看下\n微信名,真名,男/女,生日,时间,出生地,登记时间\n大山,石磊,男,1985.12.25,4:30,张家界,2025/4/2 20:44',
    ['1985-12-25 4:30 张家界'],
  ],
])('what tells of several: %s', (text, expected) => {
  // No day is fixed here, unlike above, so a case whose answer hangs on today's date does not
  // belong in this table.
  expect(analyze(text, importDeps()).rows.map(told)).toEqual(expected)
})

// The text is in traditional characters, and the question has to repeat 東京 just so, not in a
// simplified form.
test('a place is asked about as it was written', () => {
  const [row] = analyze('林小姐，女，1990年5月6日早上8點，男朋友在東京', importDeps()).rows
  // Comparing the whole list also makes sure that nothing else is asked about this row.
  expect(row!.issues.map(({ v }) => v)).toEqual(['東京'])
})

// `%j` writes the separator as JSON, which makes the tab visible in the title as `\t`.
test.each([',', '\t'])('a note that the app has exported stays as it was written, between %j', sep => {
  // The same words about Xinjiang time stand in two places. In the first row they are part of a
  // note, beside a time column that already says 09:00; in the second they are the time itself and
  // must be reckoned with.
  const sheet = [
    '姓名,性别,历法,出生日期,出生时间,出生地,年柱,月柱,日柱,时柱,日主,木,火,土,金,水,生肖,笔记摘要',
    '古丽,女,公历,1990-05-06,09:00,喀什,庚午,辛巳,辛未,辛卯,辛金,1,3,1,3,0,马,出生证写早上7点（新疆时间）',
    // added by hand
    '阿里,男,公历,1988-03-04,早上8点（新疆时间）,喀什,,,,,,,,,,,,',
  ]
  // Every comma is swapped for the separator, so no cell may contain one of its own. The Chinese
  // brackets and commas inside cells are other characters and stay.
  const { rows } = analyze(sheet.join('\n').replace(/,/g, sep), importDeps())
  // 09:00 must not be moved by what the note says, while 8:00 by the clock of Xinjiang becomes
  // 10:00.
  expect(rows.map(told)).toEqual(['1990-5-6 9:0 喀什', '1988-3-4 10:0 喀什'])
  // The note has to arrive word for word, with neither its time nor its brackets taken out.
  expect(rows[0]!.rec!.notes!.jian.summary).toBe('出生证写早上7点（新疆时间）')
})

// The sentence counts the children but does not tell which of them is the girl, so no sex may be
// concluded for Sam, Kim or Jo.
test('of two boys and a girl none is taken for the girl because she is named last', () => {
  const { rows } = analyze('We have two boys and a girl: Sam 4 May 2010, Kim 7 July 2012, Jo 1 Feb 2015', importDeps())
  // Three times `true` also fixes the number of rows: the opening words must not become a person.
  expect(rows.map(({ issues }) => issues.some(({ code }) => code === 'gender_default'))).toEqual([true, true, true])
})

// The expected string has one character per person in the order of the rows: `1` for male, `0` for
// female, `?` where the sex was only assumed. What tells it may come after all the births, as in
// "Pip's the girl", which leaves `1` for Ollie and gives `0` to Pip. In a Chinese identity number
// the last digit but one is odd for men: the one ending in 1234 has a 3 there and goes with `1`,
// the one ending in 4321 has a 2 and goes with `0`.
test.each([
  ["Ollie 4 May 2014 07:10\nPip 6 June 2017 12:45\nPip's the girl", '10'],
  ['豆豆 2012年2月3日 早上8点\n果果 2015年4月5日 下午3点\n果果是哥哥，豆豆是妹妹', '01'],
  ['岳父1956年九月初二生，阴历，辰时；岳母小他两岁，1958年四月二十，阴历，酉时', '10'],
  ['My fiancé Alex was born on 4 April 1991 at 9:15 am', '1'],
  ['女：\n王红 1988年3月5日 早上8点\n李兰 1990年6月7日 早上9点', '00'],
  ['男方\n姓名：崔健\n生辰：1990年4月1日 巳时\n女方\n姓名：金美\n生辰：1992年9月2日 申时', '10'],
  ['李娜 身份证310101199005064321 辰时', '0'],
  ['姓名,身份证号,时间\n张伟,110101198503021234,8:30\n李娜,310101199005064321,9:00', '10'],
  ['姓名,生日,身份证号\n张伟,1985-03-02,110101198503021234\n李娜,1990-06-04,310101199005064321', '10'],
  // whoever speaks of a husband may be either
  ['老公 1983年1月2日 7:30\n本人 1985年3月4日 16:40\n儿子 2010年5月6日 9:10', '1?1'],
])('what tells the sex: %s', (text, expected) => {
  const { rows } = analyze(text, importDeps())
  // The issue is looked at before the record, because an assumed sex may stand in the record like
  // one that was told. Without this order a lucky guess would pass.
  const sexes = rows.map(({ rec, issues }) =>
    issues.some(({ code }) => code === 'gender_default') ? '?' : rec?.gender,
  )
  // A row without a record adds nothing to the string, so it comes out too short and the case
  // fails.
  expect(sexes.join('')).toBe(expected)
})

// The name comes first in each case because the title uses only that. In the texts it is followed
// directly by other words, or stands behind one for a relative such as 老公 or 表弟, and has to be cut
// out without either.
test.each([
  ['王小明', '王小明於民國75年3月2日早上8點出生於台南，男'],
  ['建军', '我老公建军最近投资亏了不少，他是1979年8月1日上午9点的'],
  ['小凯', '我表弟小凯谈恋爱被骗了，1998年3月6日中午12点20'],
])('whoever is called %s behind the word for them is not asked for their name', (name, text) => {
  const [row] = analyze(text, importDeps()).rows
  // The list of issues must be empty altogether, so these texts also have to leave no doubt about
  // sex, day, time or place.
  expect([row!.rec!.name, row!.issues]).toEqual([name, []])
})

// The first four texts hold words that could pass for a name, such as the handle of somebody who
// is addressed, or 姓名保密, which says that the name is kept secret. The last is a chat: 老周 is taken
// from the front of the line with the birth, and 小孟, who only answers, is not.
test.each([
  ['', '坤造，1979年八月十二，农历，戌时生，盼先生解惑'],
  ['', '@算命的阿杰 大佬帮忙看下 2000 11 12 下午3点15 男 成都'],
  ['', '我1987年11月2日晚上8点15出生，男，姓名保密'],
  ['', '男 1985年7月8日 早上9点10分 河南 问财运'],
  ['老周', '老周：谁会看八字\n小孟：我会\n老周：85年12月3，晚上9点20，男\n小孟：稍等'],
])('nobody is asked about a name that is none: %s of %s', (name, text) => {
  const [row] = analyze(text, importDeps()).rows
  // Only the question about the name is ruled out here; other issues may remain without failing
  // the case.
  expect([row!.rec!.name, row!.issues.filter(({ code }) => code === 'name_amb')]).toEqual([name, []])
})

// 爸爸姓郭 tells the surname of the father. Neither it nor the word for him may end up as the name of
// the child, who has none yet.
test('a newborn is not called after the word for the one whose surname it gets', () => {
  const [row] = analyze('男宝2026年12月11日早上9点12分刚出生的，麻烦老师给起个名字，爸爸姓郭', importDeps()).rows
  // Only the name is compared, so whatever is asked about the day of this birth does not matter
  // here.
  expect(row!.rec!.name).toBe('')
})

// With no name given for the son, the word 儿子 stands in for it and is asked about. 刘女士 is the one
// who writes, and must not be taken instead.
test('a woman who asks for her son does not give him her name', () => {
  const [row] = analyze('刘女士（代儿子问）：儿子1999年11月3日 17:20 生，潍坊', importDeps()).rows
  // The codes are compared as a whole list: 儿子 settles the sex and 潍坊 the place, so the name is
  // all that is left to ask.
  expect([row!.rec!.name, row!.issues.map(({ code }) => code)]).toEqual(['儿子', ['name_amb']])
})

// People told by a date come before those told by pillars, whatever the order in the text: in the
// second case the husband's pillars are written first, yet his row is the last. When the pillars
// belong to somebody whose date is told as well, as in the last two cases, they must not make a
// second row, and the date is what remains.
test.each([
  ['林一，男，1988-11-23 14:20，杭州\n甲子 丙寅 甲子 甲子 女 吕布', ['1988-11-23 14:20 杭州', '甲子丙寅甲子甲子']],
  ['老公的八字:乙丑 戊子 甲辰 丙寅 我的1987年4月6日下午两点半', ['1987-4-6 14:30 gender_default', '乙丑戊子甲辰丙寅']],
  ['外公乙巳 辛巳 癸酉 庚申,外婆是丁未 丁未 癸巳 癸丑,天天吵', ['乙巳辛巳癸酉庚申', '丁未丁未癸巳癸丑']],
  ['甲戌 庚午 壬申 丁未 我\n丁丑 壬子 壬辰 辛丑 我老婆', ['甲戌庚午壬申丁未 gender_default', '丁丑壬子壬辰辛丑']],
  ['弟弟八字甲戌 壬申 庚午 壬午,在部队,明年转业', ['甲戌壬申庚午壬午']],
  ['我1985年3月2日早上8点 老公甲子 丙寅 甲子 甲子', ['1985-3-2 8:0 gender_default', '甲子丙寅甲子甲子']],
  // their own, also with a slip
  ['女，1987年4月6日早上七点半生，我的八字丁卯 甲辰 乙酉 庚辰', ['1987-4-6 7:30']],
  ['爸爸1957年8月6日午时生。爸爸的八字是丁酉 丁未 庚午 壬午，身体不好', ['1957-8-6 11:0']],
])('whoever is told by pillars is there beside all others: %s', (text, expected) => {
  // The whole list is compared, so a person who is lost, doubled or merged with another fails the
  // case.
  expect(analyze(text, importDeps()).rows.map(told)).toEqual(expected)
})

// In the first text seven o'clock is when she went to sleep, in the second five o'clock is the
// father's hour. Neither may be quietly taken for the birth of the one whose hour nobody
// remembers.
test.each([
  '她七点就睡了，时辰没人记得，1944年农历四月初八生的奶奶',
  '爸爸1958年3月14日，妈妈1961年10月2日，爸是早上五点生，妈那边没人记得了',
])('where nobody knows an hour, the time of something else is asked about: %s', text => {
  // The person in question is in the last row: the grandmother is the only one in her text, and
  // the mother is told after the father.
  const last = analyze(text, importDeps()).rows.pop()!
  // Other issues may stand beside it; what counts is that the time is not accepted without a
  // question.
  expect(last.issues.map(({ code }) => code)).toContain('time_amb')
})

// These cases need the name, which `told` leaves out, and so have a format of their own. A detail
// said of one twin must not reach the other: 梁晨 keeps 17:10 and 梁曦 gets 17:14, while the day and
// the afternoon hold for both.
test.each([
  // a line like those that tell who wrote in a chat
  [
    '老公 刘洋 1986.4.11 早上六点\n大宝 刘可心 2014.6.8 9:15\n二宝 刘可为 2019.12.30 17:45\n今年搬家行不行？',
    ['刘洋 1986-4-11 6:0', '刘可心 2014-6-8 9:15', '刘可为 2019-12-30 17:45'],
  ],
  // a day that is less sure, and a time that is said of one only
  [
    '记一下生日\n奶奶 农历三月初六（1943）\n妈妈 农历八月十九（1968）\n姐姐 1995.12.1',
    ['奶奶 1943-3-6 12:0', '妈妈 1968-8-19 12:0', '姐姐 1995-12-1 12:0'],
  ],
  [
    '双胞胎，2020年5月12日剖的，哥哥梁晨下午5点10，弟弟梁曦，晚4分钟，5点14',
    ['梁晨 2020-5-12 17:10', '梁曦 2020-5-12 17:14'],
  ],
  // two words for two people, and one word in which two others hide
  ['大伯大娘：大伯1950年3月4日9点，大娘1952年5月6日8点', ['大伯 1950-3-4 9:0', '大娘 1952-5-6 8:0']],
  ['我姑娘1999年2月3日早上8点生的', ['姑娘 1999-2-3 8:0']],
  ['张三的儿子 男 1999年2月3日 8:00', ['儿子 1999-2-3 8:0']],
  // a pillar is no name
  ['女命 庚午年 辛巳月 1990年5月20日 8:00', [' 1990-5-20 8:0']],
  ['微信昵称：平安是福\n本名：贺秀兰\n性别：女\n生日：1963-3-15 8:00', ['贺秀兰 1963-3-15 8:0']],
])('each has their own name and birth: %s', (text, expected) => {
  // The same fixed day as for the first table, so that the answers do not depend on when the tests
  // are run.
  const { rows } = analyze(text, { ...importDeps(), now: new Date(2026, 11, 24).getTime() })
  // This shows the raw fields: a lunar date has no mark, and a birth without an hour appears with
  // the 12:0 that its record holds, not as `?`. An empty name leaves a space at the front, which
  // is why one expected line begins with one.
  expect(rows.map(({ rec }) => `${rec?.name} ${rec?.y}-${rec?.m}-${rec?.d} ${rec?.h}:${rec?.mi}`)).toEqual(expected)
})
