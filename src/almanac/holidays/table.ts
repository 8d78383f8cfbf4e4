/**
 * Public holidays by region and year: first and last day, Chinese and English name. `+` marks a working day that makes
 * up for a holiday. Mainland China publishes its next year in November; the site's configuration can bring it earlier
 * than a new version of the app.
 */

export const REGIONS: readonly (readonly [code: string, zh: string, en: string])[] = [
  ['cn', '中国大陆', 'Mainland China'],
  ['hk', '香港', 'Hong Kong'],
  ['mo', '澳门', 'Macao'],
  ['tw', '台湾', 'Taiwan'],
  ['sg', '新加坡', 'Singapore'],
  ['my', '马来西亚', 'Malaysia'],
  ['jp', '日本', 'Japan'],
  ['kr', '韩国', 'South Korea'],
  ['us', '美国', 'United States'],
  ['ca', '加拿大', 'Canada'],
  ['uk', '英国', 'United Kingdom'],
  ['au', '澳大利亚', 'Australia'],
]

/**
 * `holidays.ts` reads this line by line. A span needs two five-character dates, single spaces and
 * ` | ` between the names; any other line that is not empty opens a new heading, and the spans
 * below go there. Headings must read like `cn 2026`, since they are looked up as region, space,
 * year; a repeated one starts again with empty lists. Dates are compared as text, so they need
 * leading zeros, and a span must end in the year it starts in. A `cn` year entered here replaces
 * the days by law whole, so it needs its working days too.
 */
export const HOLIDAYS = `
cn 2026
01-01 01-03 元旦 | New Year's Day
02-15 02-23 春节 | Spring Festival (Chinese New Year)
04-04 04-06 清明节 | Qingming Festival (Tomb-Sweeping Day)
05-01 05-05 劳动节 | Labour Day
06-19 06-21 端午节 | Dragon Boat Festival
09-25 09-27 中秋节 | Mid-Autumn Festival
10-01 10-07 国庆节 | National Day
+01-04 01-04 元旦调休上班 | Make-up workday (New Year's Day)
+02-14 02-14 春节调休上班 | Make-up workday (Spring Festival)
+02-28 02-28 春节调休上班 | Make-up workday (Spring Festival)
+05-09 05-09 劳动节调休上班 | Make-up workday (Labour Day)
+09-20 09-20 国庆节调休上班 | Make-up workday (National Day)
+10-10 10-10 国庆节调休上班 | Make-up workday (National Day)

hk 2026
01-01 01-01 元旦 | The first day of January
02-17 02-19 农历新年（年初一至年初三） | Lunar New Year (first to third day)
04-03 04-04 耶稣受难节及耶稣受难节翌日 | Good Friday and the day following
04-06 04-06 清明节翌日（清明节适逢星期日补假） | The day following Ching Ming Festival (substitute holiday)
04-07 04-07 复活节星期一翌日（增补公众假期） | The day following Easter Monday (additional holiday)
05-01 05-01 劳动节 | Labour Day
05-25 05-25 佛诞翌日（佛诞适逢星期日补假） | The day following the Birthday of the Buddha (substitute)
06-19 06-19 端午节 | Tuen Ng Festival
07-01 07-01 香港特别行政区成立纪念日 | Hong Kong SAR Establishment Day
09-26 09-26 中秋节翌日 | The day following the Mid-Autumn Festival
10-01 10-01 国庆日 | National Day
10-19 10-19 重阳节翌日（重阳节适逢星期日补假） | The day following Chung Yeung Festival (substitute holiday)
12-25 12-26 圣诞节及圣诞节后第一个周日 | Christmas Day and the first weekday after Christmas

hk 2027
01-01 01-01 元旦 | The first day of January
02-06 02-09 农历新年 | Lunar New Year
03-26 03-29 复活节假期 | Easter holidays (Good Friday to Easter Monday)
04-05 04-05 清明节 | Ching Ming Festival
05-01 05-01 劳动节 | Labour Day
05-13 05-13 佛诞 | The Birthday of the Buddha
06-09 06-09 端午节 | Tuen Ng Festival
07-01 07-01 香港特别行政区成立纪念日 | Hong Kong SAR Establishment Day
09-16 09-16 中秋节翌日 | The day following the Mid-Autumn Festival
10-01 10-01 国庆日 | National Day
10-08 10-08 重阳节 | Chung Yeung Festival
12-25 12-27 圣诞节及圣诞节后第一个周日 | Christmas Day and the first weekday after Christmas

mo 2026
01-01 01-01 元旦 | New Year's Day
02-17 02-19 农历新年（正月初一至初三） | Lunar New Year (first to third day)
04-03 04-03 耶稣受难日 | Good Friday
04-04 04-04 复活节前日 | The day before Easter
04-05 04-05 清明节 | Cheng Ming Festival
05-01 05-01 劳动节 | Labour Day
05-24 05-24 佛诞节 | The Buddha's Birthday
06-19 06-19 端午节 | Tung Ng Festival
09-26 09-26 中秋节翌日 | The day following the Mid-Autumn Festival
10-01 10-01 中华人民共和国国庆日 | National Day of the People's Republic of China
10-02 10-02 中华人民共和国国庆日翌日 | The day following National Day
10-18 10-18 重阳节 | Chong Yeung Festival
11-02 11-02 追思节 | All Souls' Day
12-08 12-08 圣母无原罪瞻礼 | Feast of the Immaculate Conception
12-20 12-20 澳门特别行政区成立纪念日 | Macao SAR Establishment Day
12-22 12-22 冬至 | Winter Solstice
12-24 12-24 圣诞节前日 | Christmas Eve
12-25 12-25 圣诞节 | Christmas Day

mo 2027
01-01 01-01 元旦 | New Year's Day
02-06 02-08 农历新年（正月初一至初三） | Lunar New Year (first to third day)
03-26 03-26 耶稣受难日 | Good Friday
03-27 03-27 复活节前日 | The day before Easter
04-05 04-05 清明节 | Cheng Ming Festival
05-01 05-01 劳动节 | Labour Day
05-13 05-13 佛诞节 | The Buddha's Birthday
06-09 06-09 端午节 | Tung Ng Festival
09-16 09-16 中秋节翌日 | The day following the Mid-Autumn Festival
10-01 10-01 中华人民共和国国庆日 | National Day of the People's Republic of China
10-02 10-02 中华人民共和国国庆日翌日 | The day following National Day
10-08 10-08 重阳节 | Chong Yeung Festival
11-02 11-02 追思节 | All Souls' Day
12-08 12-08 圣母无原罪瞻礼 | Feast of the Immaculate Conception
12-20 12-20 澳门特别行政区成立纪念日 | Macao SAR Establishment Day
12-22 12-22 冬至 | Winter Solstice
12-24 12-24 圣诞节前日 | Christmas Eve
12-25 12-25 圣诞节 | Christmas Day

tw 2026
01-01 01-01 中华民国开国纪念日 | Founding Day
02-14 02-22 农历春节假期 | Lunar New Year holidays
02-27 03-01 和平纪念日（2/28逢周六，于2/27补假） | Peace Memorial Day (Feb 28 is a Saturday; off on Feb 27)
04-03 04-06 儿童节及清明节 | Children's Day and Tomb Sweeping Day
05-01 05-03 劳动节 | Labor Day
06-19 06-21 端午节 | Dragon Boat Festival
09-25 09-28 中秋节及孔子诞辰纪念日／教师节 | Mid-Autumn Festival and Confucius' Birthday / Teachers' Day
10-09 10-11 国庆日（10/10逢周六，于10/9补假） | National Day (Oct 10 is a Saturday; off on Oct 9)
10-24 10-26 台湾光复暨金门古宁头大捷纪念日 | Retrocession Day and Battle of Guningtou Memorial Day
12-25 12-27 行宪纪念日 | Constitution Day

tw 2027
01-01 01-03 中华民国开国纪念日 | Founding Day
02-04 02-10 农历春节假期 | Lunar New Year holidays
02-27 03-01 和平纪念日（2/28逢周日，于3/1补假） | Peace Memorial Day (Feb 28 is a Sunday; off on Mar 1)
04-03 04-06 儿童节及清明节 | Children's Day and Tomb Sweeping Day
04-30 05-02 劳动节（5/1逢周六，于4/30补假） | Labor Day (May 1 falls on Saturday; substitute day Apr 30)
06-09 06-09 端午节 | Dragon Boat Festival
09-15 09-15 中秋节 | Mid-Autumn Festival
09-28 09-28 孔子诞辰纪念日／教师节 | Confucius' Birthday / Teachers' Day
10-09 10-11 国庆日（10/10逢周日，于10/11补假） | National Day (Oct 10 is a Sunday; off on Oct 11)
10-23 10-25 台湾光复暨金门古宁头大捷纪念日 | Retrocession Day and Battle of Guningtou Memorial Day
12-24 12-26 行宪纪念日（12/25逢周六，于12/24补假） | Constitution Day (Dec 25 is a Saturday; off on Dec 24)
12-31 12-31 117年开国纪念日补假 | Founding Day 2028 (substitute day)

sg 2026
01-01 01-01 元旦 | New Year's Day
02-17 02-18 农历新年 | Chinese New Year
03-21 03-21 开斋节 | Hari Raya Puasa
04-03 04-03 耶稣受难日 | Good Friday
05-01 05-01 劳动节 | Labour Day
05-27 05-27 哈芝节 | Hari Raya Haji
05-31 05-31 卫塞节 | Vesak Day
06-01 06-01 卫塞节补假 | Vesak Day (in lieu)
08-09 08-09 国庆日 | National Day
08-10 08-10 国庆日补假 | National Day (in lieu)
11-08 11-08 屠妖节 | Deepavali
11-09 11-09 屠妖节补假 | Deepavali (in lieu)
12-25 12-25 圣诞节 | Christmas Day

sg 2027
01-01 01-01 元旦 | New Year's Day
02-06 02-07 农历新年 | Chinese New Year
02-08 02-08 农历新年补假 | Chinese New Year (in lieu)
03-10 03-10 开斋节 | Hari Raya Puasa
03-26 03-26 耶稣受难日 | Good Friday
05-01 05-01 劳动节 | Labour Day
05-17 05-17 哈芝节 | Hari Raya Haji
05-20 05-20 卫塞节 | Vesak Day
08-09 08-09 国庆日 | National Day
10-28 10-28 屠妖节 | Deepavali
12-25 12-25 圣诞节 | Christmas Day

my 2026
02-17 02-18 农历新年 | Chinese New Year
03-20 03-20 开斋节额外公共假期 | Hari Raya Aidilfitri (additional holiday)
03-21 03-22 开斋节 | Hari Raya Aidilfitri
05-01 05-01 劳动节 | Labour Day
05-27 05-27 哈芝节 | Hari Raya Haji
05-31 05-31 卫塞节 | Wesak Day
06-01 06-01 最高元首诞辰 | Birthday of the Yang di-Pertuan Agong
06-17 06-17 回历新年 | Awal Muharram (Islamic New Year)
08-25 08-25 先知穆罕默德诞辰 | Maulidur Rasul (the Prophet's Birthday)
08-31 08-31 国庆日 | National Day
09-16 09-16 马来西亚日 | Malaysia Day
11-08 11-08 屠妖节 | Deepavali
12-25 12-25 圣诞节 | Christmas Day

my 2027
02-06 02-07 农历新年 | Chinese New Year
03-10 03-11 开斋节 | Hari Raya Aidilfitri
05-01 05-01 劳动节 | Labour Day
05-17 05-17 哈芝节 | Hari Raya Haji
05-20 05-20 卫塞节 | Wesak Day
06-06 06-06 回历新年 | Awal Muharram (Islamic New Year)
06-07 06-07 最高元首诞辰 | Birthday of the Yang di-Pertuan Agong
08-15 08-15 先知穆罕默德诞辰 | Maulidur Rasul (the Prophet's Birthday)
08-31 08-31 国庆日 | National Day
09-16 09-16 马来西亚日 | Malaysia Day
10-28 10-28 屠妖节 | Deepavali
12-25 12-25 圣诞节 | Christmas Day

jp 2026
01-01 01-01 元旦 | New Year's Day
01-12 01-12 成人节 | Coming of Age Day
02-11 02-11 建国纪念日 | National Foundation Day
02-23 02-23 天皇诞辰日 | The Emperor's Birthday
03-20 03-20 春分日 | Vernal Equinox Day
04-29 04-29 昭和日 | Shōwa Day
05-03 05-03 宪法纪念日 | Constitution Memorial Day
05-04 05-04 绿之日 | Greenery Day
05-05 05-05 儿童节 | Children's Day
05-06 05-06 振替休日（宪法纪念日补休） | Substitute holiday (Constitution Memorial Day)
07-20 07-20 海之日 | Marine Day
08-11 08-11 山之日 | Mountain Day
09-21 09-21 敬老日 | Respect for the Aged Day
09-22 09-22 国民休日 | National holiday between two others
09-23 09-23 秋分日 | Autumnal Equinox Day
10-12 10-12 体育日 | Sports Day
11-03 11-03 文化日 | Culture Day
11-23 11-23 勤劳感谢日 | Labour Thanksgiving Day

jp 2027
01-01 01-01 元旦 | New Year's Day
01-11 01-11 成人节 | Coming of Age Day
02-11 02-11 建国纪念日 | National Foundation Day
02-23 02-23 天皇诞辰日 | The Emperor's Birthday
03-21 03-21 春分日 | Vernal Equinox Day
03-22 03-22 振替休日（春分日补休） | Substitute holiday (Vernal Equinox Day)
04-29 04-29 昭和日 | Shōwa Day
05-03 05-03 宪法纪念日 | Constitution Memorial Day
05-04 05-04 绿之日 | Greenery Day
05-05 05-05 儿童节 | Children's Day
07-19 07-19 海之日 | Marine Day
08-11 08-11 山之日 | Mountain Day
09-20 09-20 敬老日 | Respect for the Aged Day
09-23 09-23 秋分日 | Autumnal Equinox Day
10-11 10-11 体育日 | Sports Day
11-03 11-03 文化日 | Culture Day
11-23 11-23 勤劳感谢日 | Labour Thanksgiving Day

kr 2026
01-01 01-01 元旦 | New Year's Day
02-16 02-18 春节(설날)连休 | Seollal (Lunar New Year) holidays
03-01 03-01 三一节 | Independence Movement Day
03-02 03-02 三一节替代假日 | Independence Movement Day (substitute holiday)
05-01 05-01 劳动节 | Labour Day
05-05 05-05 儿童节 | Children's Day
05-24 05-24 佛诞节 | Buddha's Birthday
05-25 05-25 佛诞节替代假日 | Buddha's Birthday (substitute holiday)
06-03 06-03 第九届全国同时地方选举日 | Local Election Day
06-06 06-06 显忠日 | Memorial Day
07-17 07-17 制宪节 | Constitution Day
08-15 08-15 光复节 | Liberation Day
08-17 08-17 光复节替代假日 | Liberation Day (substitute holiday)
09-24 09-26 中秋节(추석)连休 | Chuseok holidays
10-03 10-03 开天节 | National Foundation Day
10-05 10-05 开天节替代假日 | National Foundation Day (substitute holiday)
10-09 10-09 韩文日 | Hangeul Day
12-25 12-25 圣诞节 | Christmas Day

kr 2027
01-01 01-01 元旦 | New Year's Day
02-06 02-08 春节(설날)连休 | Seollal (Lunar New Year) holidays
02-09 02-09 春节替代假日 | Seollal (substitute holiday)
03-01 03-01 三一节 | Independence Movement Day
05-01 05-01 劳动节 | Labour Day
05-03 05-03 劳动节替代假日 | Labour Day (substitute holiday)
05-05 05-05 儿童节 | Children's Day
05-13 05-13 佛诞节 | Buddha's Birthday
06-06 06-06 显忠日 | Memorial Day
07-17 07-17 制宪节 | Constitution Day
07-19 07-19 制宪节替代假日 | Constitution Day (substitute holiday)
08-15 08-15 光复节 | Liberation Day
08-16 08-16 光复节替代假日 | Liberation Day (substitute holiday)
09-14 09-16 中秋节(추석)连休 | Chuseok holidays
10-03 10-03 开天节 | National Foundation Day
10-04 10-04 开天节替代假日 | National Foundation Day (substitute holiday)
10-09 10-09 韩文日 | Hangeul Day
10-11 10-11 韩文日替代假日 | Hangeul Day (substitute holiday)
12-25 12-25 圣诞节 | Christmas Day
12-27 12-27 圣诞节替代假日 | Christmas Day (substitute holiday)

us 2026
01-01 01-01 元旦 | New Year's Day
01-19 01-19 马丁·路德·金纪念日 | Martin Luther King Jr. Day
02-16 02-16 华盛顿诞辰（总统日） | Washington's Birthday (Presidents' Day)
05-25 05-25 阵亡将士纪念日 | Memorial Day
06-19 06-19 六月节（解放日） | Juneteenth
07-03 07-03 独立日（补休，7月4日为周六） | Independence Day (observed; July 4 is a Saturday)
09-07 09-07 劳动节 | Labor Day
10-12 10-12 哥伦布日 | Columbus Day
11-11 11-11 退伍军人节 | Veterans Day
11-26 11-26 感恩节 | Thanksgiving Day
12-25 12-25 圣诞节 | Christmas Day

us 2027
01-01 01-01 元旦 | New Year's Day
01-18 01-18 马丁·路德·金纪念日 | Martin Luther King Jr. Day
02-15 02-15 华盛顿诞辰（总统日） | Washington's Birthday (Presidents' Day)
05-31 05-31 阵亡将士纪念日 | Memorial Day
06-18 06-18 六月节（补休，6月19日为周六） | Juneteenth (observed; June 19 is a Saturday)
07-05 07-05 独立日（补休，7月4日为周日） | Independence Day (observed; July 4 is a Sunday)
09-06 09-06 劳动节 | Labor Day
10-11 10-11 哥伦布日 | Columbus Day
11-11 11-11 退伍军人节 | Veterans Day
11-25 11-25 感恩节 | Thanksgiving Day
12-24 12-24 圣诞节（补休，12月25日为周六） | Christmas Day (observed; December 25 is a Saturday)
12-31 12-31 2028年元旦（补休，2028年1月1日为周六） | New Year's Day 2028 (observed; January 1 is a Saturday)

ca 2026
01-01 01-01 元旦 | New Year's Day
04-03 04-03 耶稣受难日 | Good Friday
04-06 04-06 复活节星期一 | Easter Monday
05-18 05-18 维多利亚日 | Victoria Day
07-01 07-01 加拿大国庆日 | Canada Day
09-07 09-07 劳动节 | Labour Day
09-30 09-30 全国真相与和解日 | National Day for Truth and Reconciliation
10-12 10-12 感恩节 | Thanksgiving Day
11-11 11-11 国殇纪念日 | Remembrance Day
12-25 12-25 圣诞节 | Christmas Day
12-26 12-26 节礼日 | Boxing Day
12-28 12-28 节礼日（补休） | Boxing Day (substitute day)

uk 2026
01-01 01-01 元旦 | New Year's Day
04-03 04-03 耶稣受难日 | Good Friday
04-06 04-06 复活节星期一 | Easter Monday
05-04 05-04 五月初银行假日 | Early May bank holiday
05-25 05-25 春季银行假日 | Spring bank holiday
08-31 08-31 夏季银行假日 | Summer bank holiday
12-25 12-25 圣诞节 | Christmas Day
12-28 12-28 节礼日（补假） | Boxing Day (substitute day)

uk 2027
01-01 01-01 元旦 | New Year's Day
03-26 03-26 耶稣受难日 | Good Friday
03-29 03-29 复活节星期一 | Easter Monday
05-03 05-03 五月初银行假日 | Early May bank holiday
05-31 05-31 春季银行假日 | Spring bank holiday
08-30 08-30 夏季银行假日 | Summer bank holiday
12-27 12-27 圣诞节（补假） | Christmas Day (substitute day)
12-28 12-28 节礼日（补假） | Boxing Day (substitute day)

au 2026
01-01 01-01 元旦 | New Year's Day
01-26 01-26 澳大利亚日 | Australia Day
04-03 04-03 耶稣受难日（圣周五） | Good Friday
04-06 04-06 复活节星期一 | Easter Monday
04-25 04-25 澳新军团日 | Anzac Day
12-25 12-25 圣诞节 | Christmas Day
12-26 12-26 节礼日 | Boxing Day
12-28 12-28 节礼日补假（顺延） | Boxing Day (additional day)

au 2027
01-01 01-01 元旦 | New Year's Day
01-26 01-26 澳大利亚日 | Australia Day
03-26 03-26 耶稣受难日（圣周五） | Good Friday
03-29 03-29 复活节星期一 | Easter Monday
04-25 04-25 澳新军团日 | Anzac Day
12-25 12-25 圣诞节 | Christmas Day
12-26 12-26 节礼日 | Boxing Day
12-27 12-27 圣诞节补假（顺延） | Christmas Day (additional day)
12-28 12-28 节礼日补假（顺延） | Boxing Day (additional day)
`
