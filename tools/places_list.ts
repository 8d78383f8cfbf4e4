/** What `make_places.ts` makes the place tables from: the rows in their order, and what the data packages lack. */

/**
 * Chinese regions with their cities; an autonomous prefecture is written prefecture·seat. Behind the plus sign stand
 * the cities whose longitude has two decimals. A city lies where the seat of its first district in official order lies,
 * unless another district or the degrees themselves are named.
 */
export const CHINA = `
北京: 北京
天津: 天津
上海: 上海
重庆: 重庆=渝中区
河北: 石家庄 唐山 秦皇岛 邯郸 邢台 保定 张家口 承德 沧州=运河区 廊坊 衡水
山西: 太原 大同=平城区 阳泉 长治 晋城 朔州 晋中 运城 忻州 临汾=111.5 吕梁
内蒙古: 呼和浩特 包头=昆都仑区 乌海 赤峰 通辽 鄂尔多斯=康巴什区 呼伦贝尔 巴彦淖尔 乌兰察布 + 兴安·乌兰浩特
  锡林郭勒·锡林浩特 阿拉善·巴彦浩特
辽宁: 沈阳 大连 鞍山 抚顺 本溪 丹东 锦州 营口 阜新 辽阳 盘锦=兴隆台区 铁岭 朝阳 葫芦岛
吉林: 长春 吉林=船营区 四平 辽源 通化 白山 松原 白城 延边·延吉
黑龙江: 哈尔滨 齐齐哈尔 鸡西 鹤岗 双鸭山 大庆 伊春=伊美区 佳木斯 七台河=桃山区 牡丹江 黑河 绥化 +
  大兴安岭·加格达奇=124.12
江苏: 南京 无锡=梁溪区 徐州=云龙区 常州 苏州=姑苏区 南通=崇川区 连云港=海州区 淮安=清江浦区 盐城 扬州 镇江 泰州 宿迁
浙江: 杭州 宁波 温州 嘉兴 湖州=120.1 绍兴 金华 衢州 舟山=122.2 台州 丽水
安徽: 合肥 芜湖 蚌埠 淮南=田家庵区 马鞍山 淮北 铜陵 安庆 黄山 滁州 阜阳 宿州 六安 亳州 池州=117.5 宣城
福建: 福州 厦门 莆田 三明 泉州 漳州 南平 龙岩 宁德
江西: 南昌 景德镇 萍乡 九江 新余 鹰潭 赣州 吉安 宜春 抚州 上饶
山东: 济南 青岛 淄博=张店区 枣庄=薛城区 东营 烟台 潍坊=奎文区 济宁 泰安 威海 日照 临沂 德州 聊城 滨州 菏泽
河南: 郑州 开封 洛阳 平顶山 安阳 鹤壁=淇滨区 新乡 焦作 濮阳 许昌 漯河 三门峡 南阳 商丘 信阳 周口 驻马店 + 济源
湖北: 武汉 黄石 十堰 宜昌 襄阳 鄂州=鄂城区 荆门 孝感 荆州 黄冈 咸宁 随州 恩施 + 仙桃 潜江 天门 神农架
湖南: 长沙=岳麓区 株洲=天元区 湘潭 衡阳 邵阳 岳阳 常德 张家界 益阳=赫山区 郴州 永州 怀化 娄底 + 湘西·吉首
广东: 广州=越秀区 韶关 深圳 珠海 汕头 佛山 江门 湛江 茂名 肇庆 惠州 梅州 汕尾 河源 阳江 清远 东莞 中山 潮州 揭阳 云浮
广西: 南宁 柳州 桂林 梧州 北海 防城港 钦州 贵港 玉林 百色 贺州 河池 来宾 崇左
海南: 海口 三亚=天涯区 儋州 + 三沙 五指山 琼海 文昌 万宁 东方 定安 屯昌 澄迈 临高 白沙 昌江 乐东 陵水 保亭 琼中
四川: 成都 自贡 攀枝花 泸州 德阳 绵阳=104.7 广元 遂宁 内江 乐山 南充 眉山 宜宾 广安 达州 雅安 巴中 资阳 凉山·西昌 +
  阿坝·马尔康 甘孜·康定
贵州: 贵阳=观山湖区 六盘水 遵义 安顺 毕节 铜仁=109.2 黔东南·凯里 + 黔南·都匀 黔西南·兴义
云南: 昆明 曲靖 玉溪 保山 昭通 丽江 普洱 临沧 大理 红河·蒙自 西双版纳·景洪 + 楚雄 文山 德宏·芒市 怒江·泸水
  迪庆·香格里拉
陕西: 西安 铜川 宝鸡 咸阳 渭南 延安 汉中 榆林 安康 商洛
甘肃: 兰州 嘉峪关 金昌 白银 天水 武威 张掖 平凉 酒泉 庆阳 定西 陇南 + 临夏·临夏 甘南·合作
青海: 西宁 海东 格尔木 + 海北·海晏 黄南·同仁 海南·共和 果洛·玛沁 玉树·玉树 海西·德令哈
宁夏: 银川 石嘴山 吴忠 固原 中卫
新疆: 乌鲁木齐 克拉玛依 吐鲁番 哈密 喀什=75.9 阿克苏 库尔勒 伊宁 + 昌吉 博尔塔拉·博乐 克孜勒苏·阿图什 和田 塔城 阿勒泰
  石河子 阿拉尔 图木舒克 五家渠 北屯 铁门关 双河 可克达拉 昆玉 胡杨河 新星 白杨
西藏: 拉萨 日喀则 昌都 林芝 + 山南 那曲 阿里=噶尔县
香港@Asia/Hong_Kong: 香港=114.2
澳门@Asia/Macau: 澳门=113.5
台湾@Asia/Taipei: 台北=121.5 台中=120.7 高雄=120.3 台南=120.2 新竹=121 + 新北=121.46 桃园=121.3 基隆=121.74
  嘉义=120.45 宜兰=121.75 新竹县=121.01 苗栗=120.82 彰化=120.54 南投=120.69 云林=120.54 嘉义县=120.29 屏东=120.49
  台东=121.14 花莲=121.6 澎湖=119.57 金门=118.32 连江=119.93
`

/**
 * Abroad: country | its English name | its code | its zone | cities. A city that is found under another name in
 * GeoNames, or whose degrees stand here themselves, has that behind "="; a zone of its own stands behind "@".
 */
export const ABROAD = `
# 海外·亚洲
日本|Japan|JP|Asia/Tokyo|东京 Tokyo, 大阪 Osaka, 横滨 Yokohama, 名古屋 Nagoya, 京都 Kyoto, 神户 Kobe, 福冈 Fukuoka,
  札幌 Sapporo
韩国|South Korea|KR|Asia/Seoul|首尔 Seoul, 釜山 Busan, 仁川 Incheon
新加坡|Singapore|SG|Asia/Singapore|新加坡 Singapore
马来西亚|Malaysia|MY|Asia/Kuala_Lumpur|吉隆坡 Kuala Lumpur, 槟城 Penang=George Town, 新山 Johor Bahru, 怡保 Ipoh,
  古晋 Kuching@Asia/Kuching, 哥打基纳巴卢 Kota Kinabalu@Asia/Kuching
泰国|Thailand|TH|Asia/Bangkok|曼谷 Bangkok, 清迈 Chiang Mai, 普吉 Phuket
越南|Vietnam|VN|Asia/Ho_Chi_Minh|河内 Hanoi, 胡志明市 Ho Chi Minh City
印尼|Indonesia|ID|Asia/Jakarta|雅加达 Jakarta, 泗水 Surabaya, 棉兰 Medan, 登巴萨 Denpasar@Asia/Makassar
菲律宾|Philippines|PH|Asia/Manila|马尼拉 Manila, 宿务 Cebu=Cebu City
柬埔寨|Cambodia|KH|Asia/Phnom_Penh|金边 Phnom Penh, 西哈努克港 Sihanoukville
老挝|Laos|LA|Asia/Vientiane|万象 Vientiane
缅甸|Myanmar|MM|Asia/Yangon|仰光 Yangon, 曼德勒 Mandalay, 内比都 Naypyidaw=Nay Pyi Taw
文莱|Brunei|BN|Asia/Brunei|斯里巴加湾市 Bandar Seri Begawan
东帝汶|Timor-Leste|TL|Asia/Dili|帝力 Dili
朝鲜|North Korea|KP|Asia/Pyongyang|平壤 Pyongyang
蒙古|Mongolia|MN|Asia/Ulaanbaatar|乌兰巴托 Ulaanbaatar=Ulan Bator
印度|India|IN|Asia/Kolkata|新德里 New Delhi=77.21, 孟买 Mumbai, 班加罗尔 Bangalore=Bengaluru, 加尔各答 Kolkata
巴基斯坦|Pakistan|PK|Asia/Karachi|伊斯兰堡 Islamabad, 卡拉奇 Karachi, 拉合尔 Lahore
孟加拉国|Bangladesh|BD|Asia/Dhaka|达卡 Dhaka
斯里兰卡|Sri Lanka|LK|Asia/Colombo|科伦坡 Colombo
尼泊尔|Nepal|NP|Asia/Kathmandu|加德满都 Kathmandu
不丹|Bhutan|BT|Asia/Thimphu|廷布 Thimphu
马尔代夫|Maldives|MV|Indian/Maldives|马累 Male
阿富汗|Afghanistan|AF|Asia/Kabul|喀布尔 Kabul
哈萨克斯坦|Kazakhstan|KZ|Asia/Almaty|阿拉木图 Almaty, 阿斯塔纳 Astana=71.47
乌兹别克斯坦|Uzbekistan|UZ|Asia/Tashkent|塔什干 Tashkent, 撒马尔罕 Samarkand@Asia/Samarkand
吉尔吉斯斯坦|Kyrgyzstan|KG|Asia/Bishkek|比什凯克 Bishkek
塔吉克斯坦|Tajikistan|TJ|Asia/Dushanbe|杜尚别 Dushanbe
土库曼斯坦|Turkmenistan|TM|Asia/Ashgabat|阿什哈巴德 Ashgabat
# 海外·中东
阿联酋|UAE|AE|Asia/Dubai|迪拜 Dubai, 阿布扎比 Abu Dhabi, 沙迦 Sharjah
沙特|Saudi Arabia|SA|Asia/Riyadh|利雅得 Riyadh, 吉达 Jeddah, 麦加 Mecca, 麦地那 Medina
卡塔尔|Qatar|QA|Asia/Qatar|多哈 Doha
科威特|Kuwait|KW|Asia/Kuwait|科威特城 Kuwait City
巴林|Bahrain|BH|Asia/Bahrain|麦纳麦 Manama
阿曼|Oman|OM|Asia/Muscat|马斯喀特 Muscat
也门|Yemen|YE|Asia/Aden|萨那 Sanaa
以色列|Israel|IL|Asia/Jerusalem|特拉维夫 Tel Aviv, 耶路撒冷 Jerusalem, 海法 Haifa
土耳其|Turkey|TR|Europe/Istanbul|伊斯坦布尔 Istanbul, 安卡拉 Ankara, 伊兹密尔 Izmir
伊朗|Iran|IR|Asia/Tehran|德黑兰 Tehran, 马什哈德 Mashhad, 伊斯法罕 Isfahan
伊拉克|Iraq|IQ|Asia/Baghdad|巴格达 Baghdad, 巴士拉 Basra=Basrah
约旦|Jordan|JO|Asia/Amman|安曼 Amman
黎巴嫩|Lebanon|LB|Asia/Beirut|贝鲁特 Beirut
叙利亚|Syria|SY|Asia/Damascus|大马士革 Damascus
格鲁吉亚|Georgia|GE|Asia/Tbilisi|第比利斯 Tbilisi
亚美尼亚|Armenia|AM|Asia/Yerevan|埃里温 Yerevan
阿塞拜疆|Azerbaijan|AZ|Asia/Baku|巴库 Baku
# 海外·欧洲
英国|UK|GB|Europe/London|伦敦 London, 曼彻斯特 Manchester, 伯明翰 Birmingham, 爱丁堡 Edinburgh
法国|France|FR|Europe/Paris|巴黎 Paris, 里昂 Lyon, 马赛 Marseille, 尼斯 Nice
德国|Germany|DE|Europe/Berlin|柏林 Berlin, 慕尼黑 Munich, 法兰克福 Frankfurt=Frankfurt am Main, 汉堡 Hamburg
意大利|Italy|IT|Europe/Rome|罗马 Rome, 米兰 Milan, 佛罗伦萨 Florence, 威尼斯 Venice
西班牙|Spain|ES|Europe/Madrid|马德里 Madrid, 巴塞罗那 Barcelona, 塞维利亚 Seville=Sevilla
葡萄牙|Portugal|PT|Europe/Lisbon|里斯本 Lisbon, 波尔图 Porto
荷兰|Netherlands|NL|Europe/Amsterdam|阿姆斯特丹 Amsterdam, 鹿特丹 Rotterdam
比利时|Belgium|BE|Europe/Brussels|布鲁塞尔 Brussels
卢森堡|Luxembourg|LU|Europe/Luxembourg|卢森堡 Luxembourg
瑞士|Switzerland|CH|Europe/Zurich|苏黎世 Zurich, 日内瓦 Geneva=Genève
奥地利|Austria|AT|Europe/Vienna|维也纳 Vienna
爱尔兰|Ireland|IE|Europe/Dublin|都柏林 Dublin
瑞典|Sweden|SE|Europe/Stockholm|斯德哥尔摩 Stockholm
丹麦|Denmark|DK|Europe/Copenhagen|哥本哈根 Copenhagen
挪威|Norway|NO|Europe/Oslo|奥斯陆 Oslo
芬兰|Finland|FI|Europe/Helsinki|赫尔辛基 Helsinki
冰岛|Iceland|IS|Atlantic/Reykjavik|雷克雅未克 Reykjavik
俄罗斯|Russia|RU|Europe/Moscow|莫斯科 Moscow, 圣彼得堡 Saint Petersburg, 叶卡捷琳堡 Yekaterinburg@Asia/Yekaterinburg,
  符拉迪沃斯托克 Vladivostok@Asia/Vladivostok
乌克兰|Ukraine|UA|Europe/Kyiv|基辅 Kyiv, 利沃夫 Lviv
波兰|Poland|PL|Europe/Warsaw|华沙 Warsaw, 克拉科夫 Krakow
捷克|Czechia|CZ|Europe/Prague|布拉格 Prague
匈牙利|Hungary|HU|Europe/Budapest|布达佩斯 Budapest
斯洛伐克|Slovakia|SK|Europe/Bratislava|布拉迪斯拉发 Bratislava
罗马尼亚|Romania|RO|Europe/Bucharest|布加勒斯特 Bucharest
保加利亚|Bulgaria|BG|Europe/Sofia|索菲亚 Sofia
希腊|Greece|GR|Europe/Athens|雅典 Athens
塞尔维亚|Serbia|RS|Europe/Belgrade|贝尔格莱德 Belgrade
克罗地亚|Croatia|HR|Europe/Zagreb|萨格勒布 Zagreb
斯洛文尼亚|Slovenia|SI|Europe/Ljubljana|卢布尔雅那 Ljubljana
波黑|Bosnia and Herzegovina|BA|Europe/Sarajevo|萨拉热窝 Sarajevo
立陶宛|Lithuania|LT|Europe/Vilnius|维尔纽斯 Vilnius
拉脱维亚|Latvia|LV|Europe/Riga|里加 Riga
爱沙尼亚|Estonia|EE|Europe/Tallinn|塔林 Tallinn
白俄罗斯|Belarus|BY|Europe/Minsk|明斯克 Minsk
马耳他|Malta|MT|Europe/Malta|瓦莱塔 Valletta
# 海外·北美
美国|USA|US|America/New_York|纽约 New York=New York City, 洛杉矶 Los Angeles@America/Los_Angeles,
  旧金山 San Francisco@America/Los_Angeles, 西雅图 Seattle@America/Los_Angeles, 芝加哥 Chicago@America/Chicago,
  休斯顿 Houston@America/Chicago, 波士顿 Boston, 华盛顿 Washington=Washington D.C., 迈阿密 Miami, 亚特兰大 Atlanta,
  达拉斯 Dallas@America/Chicago, 费城 Philadelphia, 圣地亚哥 San Diego@America/Los_Angeles,
  拉斯维加斯 Las Vegas@America/Los_Angeles, 凤凰城 Phoenix@America/Phoenix, 丹佛 Denver@America/Denver,
  檀香山 Honolulu@Pacific/Honolulu, 安克雷奇 Anchorage@America/Anchorage
加拿大|Canada|CA|America/Toronto|多伦多 Toronto, 温哥华 Vancouver@America/Vancouver, 蒙特利尔 Montreal=-73.57,
  卡尔加里 Calgary@America/Edmonton, 渥太华 Ottawa, 埃德蒙顿 Edmonton@America/Edmonton
墨西哥|Mexico|MX|America/Mexico_City|墨西哥城 Mexico City, 瓜达拉哈拉 Guadalajara, 蒙特雷 Monterrey@America/Monterrey,
  蒂华纳 Tijuana@America/Tijuana, 坎昆 Cancun@America/Cancun
# 海外·中南美
巴西|Brazil|BR|America/Sao_Paulo|圣保罗 Sao Paulo, 里约热内卢 Rio de Janeiro, 巴西利亚 Brasilia,
  萨尔瓦多 Salvador@America/Bahia, 玛瑙斯 Manaus@America/Manaus
阿根廷|Argentina|AR|America/Argentina/Buenos_Aires|布宜诺斯艾利斯 Buenos Aires,
  科尔多瓦 Cordoba@America/Argentina/Cordoba
智利|Chile|CL|America/Santiago|圣地亚哥 Santiago, 瓦尔帕莱索 Valparaiso
秘鲁|Peru|PE|America/Lima|利马 Lima, 库斯科 Cusco
哥伦比亚|Colombia|CO|America/Bogota|波哥大 Bogota, 麦德林 Medellin, 卡利 Cali
委内瑞拉|Venezuela|VE|America/Caracas|加拉加斯 Caracas
厄瓜多尔|Ecuador|EC|America/Guayaquil|基多 Quito=-78.47, 瓜亚基尔 Guayaquil
玻利维亚|Bolivia|BO|America/La_Paz|拉巴斯 La Paz, 圣克鲁斯 Santa Cruz=Santa Cruz de la Sierra
乌拉圭|Uruguay|UY|America/Montevideo|蒙得维的亚 Montevideo
巴拉圭|Paraguay|PY|America/Asuncion|亚松森 Asuncion
圭亚那|Guyana|GY|America/Guyana|乔治敦 Georgetown
苏里南|Suriname|SR|America/Paramaribo|帕拉马里博 Paramaribo
古巴|Cuba|CU|America/Havana|哈瓦那 Havana
多米尼加|Dominican Republic|DO|America/Santo_Domingo|圣多明各 Santo Domingo
牙买加|Jamaica|JM|America/Jamaica|金斯敦 Kingston
海地|Haiti|HT|America/Port-au-Prince|太子港 Port-au-Prince
波多黎各|Puerto Rico|PR|America/Puerto_Rico|圣胡安 San Juan
巴拿马|Panama|PA|America/Panama|巴拿马城 Panama City=Panamá
哥斯达黎加|Costa Rica|CR|America/Costa_Rica|圣何塞 San Jose
危地马拉|Guatemala|GT|America/Guatemala|危地马拉城 Guatemala City
洪都拉斯|Honduras|HN|America/Tegucigalpa|特古西加尔巴 Tegucigalpa
萨尔瓦多|El Salvador|SV|America/El_Salvador|圣萨尔瓦多 San Salvador
尼加拉瓜|Nicaragua|NI|America/Managua|马那瓜 Managua
# 海外·非洲
南非|South Africa|ZA|Africa/Johannesburg|约翰内斯堡 Johannesburg, 开普敦 Cape Town
埃及|Egypt|EG|Africa/Cairo|开罗 Cairo, 亚历山大 Alexandria
尼日利亚|Nigeria|NG|Africa/Lagos|拉各斯 Lagos, 阿布贾 Abuja
肯尼亚|Kenya|KE|Africa/Nairobi|内罗毕 Nairobi, 蒙巴萨 Mombasa
埃塞俄比亚|Ethiopia|ET|Africa/Addis_Ababa|亚的斯亚贝巴 Addis Ababa
摩洛哥|Morocco|MA|Africa/Casablanca|卡萨布兰卡 Casablanca, 拉巴特 Rabat, 马拉喀什 Marrakesh
阿尔及利亚|Algeria|DZ|Africa/Algiers|阿尔及尔 Algiers
突尼斯|Tunisia|TN|Africa/Tunis|突尼斯市 Tunis
利比亚|Libya|LY|Africa/Tripoli|的黎波里 Tripoli
苏丹|Sudan|SD|Africa/Khartoum|喀土穆 Khartoum
坦桑尼亚|Tanzania|TZ|Africa/Dar_es_Salaam|达累斯萨拉姆 Dar es Salaam
乌干达|Uganda|UG|Africa/Kampala|坎帕拉 Kampala
加纳|Ghana|GH|Africa/Accra|阿克拉 Accra
科特迪瓦|Ivory Coast|CI|Africa/Abidjan|阿比让 Abidjan
塞内加尔|Senegal|SN|Africa/Dakar|达喀尔 Dakar
喀麦隆|Cameroon|CM|Africa/Douala|杜阿拉 Douala, 雅温得 Yaounde
刚果（金）|DR Congo|CD|Africa/Kinshasa|金沙萨 Kinshasa
安哥拉|Angola|AO|Africa/Luanda|罗安达 Luanda
赞比亚|Zambia|ZM|Africa/Lusaka|卢萨卡 Lusaka
津巴布韦|Zimbabwe|ZW|Africa/Harare|哈拉雷 Harare
莫桑比克|Mozambique|MZ|Africa/Maputo|马普托 Maputo
马达加斯加|Madagascar|MG|Indian/Antananarivo|塔那那利佛 Antananarivo
毛里求斯|Mauritius|MU|Indian/Mauritius|路易港 Port Louis
# 海外·大洋洲
澳大利亚|Australia|AU|Australia/Sydney|悉尼 Sydney, 墨尔本 Melbourne@Australia/Melbourne,
  布里斯班 Brisbane@Australia/Brisbane, 珀斯 Perth@Australia/Perth, 阿德莱德 Adelaide@Australia/Adelaide,
  堪培拉 Canberra, 黄金海岸 Gold Coast@Australia/Brisbane, 凯恩斯 Cairns@Australia/Brisbane,
  霍巴特 Hobart@Australia/Hobart, 达尔文 Darwin@Australia/Darwin
新西兰|New Zealand|NZ|Pacific/Auckland|奥克兰 Auckland, 惠灵顿 Wellington, 基督城 Christchurch
斐济|Fiji|FJ|Pacific/Fiji|苏瓦 Suva
巴布亚新几内亚|Papua New Guinea|PG|Pacific/Port_Moresby|莫尔兹比港 Port Moresby
萨摩亚|Samoa|WS|Pacific/Apia|阿皮亚 Apia
汤加|Tonga|TO|Pacific/Tongatapu|努库阿洛法 Nuku'alofa
瓦努阿图|Vanuatu|VU|Pacific/Efate|维拉港 Port Vila
所罗门群岛|Solomon Islands|SB|Pacific/Guadalcanal|霍尼亚拉 Honiara
新喀里多尼亚|New Caledonia|NC|Pacific/Noumea|努美阿 Noumea
法属波利尼西亚|French Polynesia|PF|Pacific/Tahiti|帕皮提 Papeete
基里巴斯|Kiribati|KI|Pacific/Tarawa|塔拉瓦 Tarawa
美国|USA|US|Pacific/Guam|关岛 Guam=144.75
`

/**
 * Districts whose seat the points do not show, because they were founded, merged or moved later. The former district
 * whose seat they kept (by its code), or the degrees east of the town where their government sits. 白杨 lies in four
 * parts; its degrees are those of the middle.
 */
export const SEATS = `
唐山·滦州市=130223 邢台·襄都区=130502 邢台·信都区=130503 邢台·任泽区=130526 大同·平城区=140202 大同·云冈区=140211
大同·云州区=140227 长治·潞州区=140402 长治·上党区=140421 伊春·伊美区=230702 伊春·乌翠区=230711 伊春·汤旺县=230712
伊春·丰林县=230707 伊春·大箐山县=230713 伊春·金林区=230709 杭州·临平区=330110 芜湖·湾沚区=340221 九江·柴桑区=360421
上饶·广信区=361121 济南·莱芜区=371202 株洲·渌口区=430221 南宁·横州市=450127 宜宾·叙州区=511521 六盘水·盘州市=520222
那曲·色尼区=542421 咸阳·彬州市=610427 海西·大柴旦行政委员会=632825

沧州·新华区=116.87 沧州·运河区=116.84 沧州·沧县=116.88 沧州·青县=116.8 沧州·东光县=116.54 沧州·海兴县=117.5
沧州·盐山县=117.23 沧州·肃宁县=115.83 沧州·南皮县=116.71 沧州·吴桥县=116.39 沧州·献县=116.12
沧州·孟村回族自治县=117.1 沧州·泊头市=116.58 沧州·任丘市=116.08 沧州·黄骅市=117.33 沧州·河间市=116.1
天津·蓟州区=117.41 大兴安岭·松岭区=124.19 大兴安岭·新林区=124.4 大兴安岭·呼中区=123.6 上海·崇明区=121.4
杭州·余杭区=119.98 三明·沙县区=350427 杭州·钱塘区=120.49 温州·龙港市=120.55 南昌·红谷滩区=115.86 安阳·安阳县=114.35 深圳·光明区=113.94
钦州·钦北区=108.63 三沙·西沙群岛=112.34 三沙·南沙群岛=112.89 三沙·中沙群岛的岛礁及其海域=114.3 重庆·渝北区=106.63
重庆·开州区=108.39 海西·茫崖市=90.86 胡杨河·胡杨河市=84.83 新星·新星市=93.75
白杨·白杨市=83.3
`

/** Districts of Taiwan whose office lies far from the middle of their outline. */
export const TAIWAN_SEATS = `台中·和平区=120.88 高雄·桃源区=120.76 高雄·茂林区=120.66 台南·南化区=120.48 高雄·旗津区=120.28`
