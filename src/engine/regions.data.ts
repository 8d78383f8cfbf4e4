/** Regions, each followed by its cities: name | degrees east | hours from UTC | southern | zone | English name. Made by tools/make_places.ts. */
export const REGIONS_TEXT = `
未知地
未知地（按北京时间 UTC+8）|
北京
北京|116.4
天津
天津|117.2
上海
上海|121.5
重庆
重庆|106.6
河北
石家庄|114.5
唐山|118.2
秦皇岛|119.6
邯郸|114.5
邢台|114.5
保定|115.5
张家口|114.9
承德|117.9
沧州|116.8
廊坊|116.7
衡水|115.7
山西
太原|112.6
大同|113.3
阳泉|113.6
长治|113.1
晋城|112.9
朔州|112.4
晋中|112.7
运城|111
忻州|112.7
临汾|111.5
吕梁|111.2
内蒙古
呼和浩特|111.7
包头|109.8
乌海|106.8
赤峰|119
通辽|122.3
鄂尔多斯|109.8
呼伦贝尔|119.7
巴彦淖尔|107.4
乌兰察布|113.1
兴安·乌兰浩特|122.09
锡林郭勒·锡林浩特|116.09
阿拉善·巴彦浩特|105.67
辽宁
沈阳|123.4
大连|121.6
鞍山|123
抚顺|123.9
本溪|123.8
丹东|124.4
锦州|121.1
营口|122.3
阜新|121.7
辽阳|123.2
盘锦|122.1
铁岭|123.8
朝阳|120.5
葫芦岛|120.9
吉林
长春|125.4
吉林|126.5
四平|124.3
辽源|125.1
通化|125.9
白山|126.4
松原|124.9
白城|122.9
延边·延吉|129.5
黑龙江
哈尔滨|126.6
齐齐哈尔|124
鸡西|131
鹤岗|130.3
双鸭山|131.2
大庆|125.1
伊春|128.9
佳木斯|130.4
七台河|131
牡丹江|129.6
黑河|127.5
绥化|127
大兴安岭·加格达奇|124.12
江苏
南京|118.8
无锡|120.3
徐州|117.3
常州|120
苏州|120.6
南通|120.9
连云港|119.2
淮安|119
盐城|120.2
扬州|119.4
镇江|119.5
泰州|119.9
宿迁|118.2
浙江
杭州|120.2
宁波|121.6
温州|120.7
嘉兴|120.8
湖州|120.1
绍兴|120.6
金华|119.6
衢州|118.9
舟山|122.2
台州|121.4
丽水|119.9
安徽
合肥|117.3
芜湖|118.4
蚌埠|117.4
淮南|117
马鞍山|118.5
淮北|116.8
铜陵|117.9
安庆|117.1
黄山|118.3
滁州|118.3
阜阳|115.8
宿州|117
六安|116.5
亳州|115.8
池州|117.5
宣城|118.8
福建
福州|119.3
厦门|118.1
莆田|119
三明|117.6
泉州|118.6
漳州|117.7
南平|118.2
龙岩|117
宁德|119.5
江西
南昌|115.9
景德镇|117.2
萍乡|113.9
九江|116
新余|114.9
鹰潭|117.1
赣州|114.9
吉安|115
宜春|114.4
抚州|116.3
上饶|118
山东
济南|117.1
青岛|120.4
淄博|118
枣庄|117.3
东营|118.6
烟台|121.4
潍坊|119.1
济宁|116.6
泰安|117.1
威海|122.1
日照|119.5
临沂|118.3
德州|116.3
聊城|116
滨州|118
菏泽|115.4
河南
郑州|113.6
开封|114.4
洛阳|112.5
平顶山|113.3
安阳|114.4
鹤壁|114.3
新乡|113.9
焦作|113.2
濮阳|115.1
许昌|113.8
漯河|114
三门峡|111.2
南阳|112.5
商丘|115.6
信阳|114.1
周口|114.7
驻马店|114
济源|112.6
湖北
武汉|114.3
黄石|115.1
十堰|110.8
宜昌|111.3
襄阳|112.1
鄂州|114.9
荆门|112.2
孝感|113.9
荆州|112.3
黄冈|114.9
咸宁|114.3
随州|113.4
恩施|109.5
仙桃|113.42
潜江|112.9
天门|113.17
神农架|110.68
湖南
长沙|112.9
株洲|113.1
湘潭|112.9
衡阳|112.6
邵阳|111.5
岳阳|113.1
常德|111.7
张家界|110.5
益阳|112.4
郴州|113
永州|111.6
怀化|110
娄底|112
湘西·吉首|109.7
广东
广州|113.3
韶关|113.6
深圳|114.1
珠海|113.5
汕头|116.7
佛山|113.1
江门|113.1
湛江|110.4
茂名|110.9
肇庆|112.5
惠州|114.4
梅州|116.1
汕尾|115.4
河源|114.7
阳江|112
清远|113.1
东莞|113.8
中山|113.4
潮州|116.6
揭阳|116.4
云浮|112
广西
南宁|108.4
柳州|109.4
桂林|110.3
梧州|111.3
北海|109.1
防城港|108.4
钦州|108.7
贵港|109.6
玉林|110.2
百色|106.6
贺州|111.6
河池|108
来宾|109.2
崇左|107.4
海南
海口|110.3
三亚|109.5
儋州|109.6
三沙|112.34
五指山|109.52
琼海|110.47
文昌|110.8
万宁|110.39
东方|108.65
定安|110.36
屯昌|110.1
澄迈|110.01
临高|109.69
白沙|109.45
昌江|109.06
乐东|109.17
陵水|110.04
保亭|109.7
琼中|109.84
四川
成都|104.1
自贡|104.8
攀枝花|101.7
泸州|105.4
德阳|104.4
绵阳|104.7
广元|105.8
遂宁|105.6
内江|105.1
乐山|103.8
南充|106.1
眉山|103.8
宜宾|104.6
广安|106.6
达州|107.5
雅安|103
巴中|106.8
资阳|104.7
凉山·西昌|102.3
阿坝·马尔康|102.21
甘孜·康定|101.96
贵州
贵阳|106.6
六盘水|104.8
遵义|106.9
安顺|106
毕节|105.3
铜仁|109.2
黔东南·凯里|108
黔南·都匀|107.52
黔西南·兴义|104.9
云南
昆明|102.7
曲靖|103.8
玉溪|102.5
保山|99.2
昭通|103.7
丽江|100.2
普洱|101
临沧|100.1
大理|100.3
红河·蒙自|103.4
西双版纳·景洪|100.8
楚雄|101.55
文山|104.23
德宏·芒市|98.59
怒江·泸水|98.86
迪庆·香格里拉|99.7
陕西
西安|109
铜川|109.1
宝鸡|107.2
咸阳|108.7
渭南|109.5
延安|109.5
汉中|107
榆林|109.7
安康|109
商洛|109.9
甘肃
兰州|103.8
嘉峪关|98.3
金昌|102.2
白银|104.1
天水|105.7
武威|102.6
张掖|100.4
平凉|106.7
酒泉|98.5
庆阳|107.7
定西|104.6
陇南|104.9
临夏·临夏|103.24
甘南·合作|102.91
青海
西宁|101.8
海东|102.4
格尔木|94.9
海北·海晏|100.99
黄南·同仁|102.02
海南·共和|100.62
果洛·玛沁|100.24
玉树·玉树|97.01
海西·德令哈|97.36
宁夏
银川|106.3
石嘴山|106.4
吴忠|106.2
固原|106.3
中卫|105.2
新疆
乌鲁木齐|87.6
克拉玛依|84.9
吐鲁番|89.2
哈密|93.5
喀什|75.9
阿克苏|80.3
库尔勒|86.2
伊宁|81.3
昌吉|87.27
博尔塔拉·博乐|82.05
克孜勒苏·阿图什|76.17
和田|79.91
塔城|82.99
阿勒泰|88.13
石河子|86.08
阿拉尔|81.28
图木舒克|79.07
五家渠|87.54
北屯|87.84
铁门关|85.5
双河|82.35
可克达拉|81.04
昆玉|79.29
胡杨河|84.83
新星|93.75
白杨|83.3
西藏
拉萨|91.1
日喀则|88.9
昌都|97.2
林芝|94.4
山南|91.76
那曲|92.05
阿里|80.1
香港
香港|114.2|8|0|Asia/Hong_Kong
澳门
澳门|113.5|8|0|Asia/Macau
台湾
台北|121.5|8|0|Asia/Taipei
台中|120.7|8|0|Asia/Taipei
高雄|120.3|8|0|Asia/Taipei
台南|120.2|8|0|Asia/Taipei
新竹|121|8|0|Asia/Taipei
新北|121.46|8|0|Asia/Taipei
桃园|121.3|8|0|Asia/Taipei
基隆|121.74|8|0|Asia/Taipei
嘉义|120.45|8|0|Asia/Taipei
宜兰|121.75|8|0|Asia/Taipei
新竹县|121.01|8|0|Asia/Taipei
苗栗|120.82|8|0|Asia/Taipei
彰化|120.54|8|0|Asia/Taipei
南投|120.69|8|0|Asia/Taipei
云林|120.54|8|0|Asia/Taipei
嘉义县|120.29|8|0|Asia/Taipei
屏东|120.49|8|0|Asia/Taipei
台东|121.14|8|0|Asia/Taipei
花莲|121.6|8|0|Asia/Taipei
澎湖|119.57|8|0|Asia/Taipei
金门|118.32|8|0|Asia/Taipei
连江|119.93|8|0|Asia/Taipei
海外·亚洲
日本·东京|139.69|9|0|Asia/Tokyo|Tokyo, Japan
日本·大阪|135.5|9|0|Asia/Tokyo|Osaka, Japan
日本·横滨|139.65|9|0|Asia/Tokyo|Yokohama, Japan
日本·名古屋|136.91|9|0|Asia/Tokyo|Nagoya, Japan
日本·京都|135.75|9|0|Asia/Tokyo|Kyoto, Japan
日本·神户|135.18|9|0|Asia/Tokyo|Kobe, Japan
日本·福冈|130.42|9|0|Asia/Tokyo|Fukuoka, Japan
日本·札幌|141.35|9|0|Asia/Tokyo|Sapporo, Japan
韩国·首尔|126.98|9|0|Asia/Seoul|Seoul, South Korea
韩国·釜山|129.03|9|0|Asia/Seoul|Busan, South Korea
韩国·仁川|126.71|9|0|Asia/Seoul|Incheon, South Korea
新加坡·新加坡|103.85|8|0|Asia/Singapore|Singapore
马来西亚·吉隆坡|101.69|8|0|Asia/Kuala_Lumpur|Kuala Lumpur, Malaysia
马来西亚·槟城|100.34|8|0|Asia/Kuala_Lumpur|Penang, Malaysia
马来西亚·新山|103.76|8|0|Asia/Kuala_Lumpur|Johor Bahru, Malaysia
马来西亚·怡保|101.08|8|0|Asia/Kuala_Lumpur|Ipoh, Malaysia
马来西亚·古晋|110.33|8|0|Asia/Kuching|Kuching, Malaysia
马来西亚·哥打基纳巴卢|116.07|8|0|Asia/Kuching|Kota Kinabalu, Malaysia
泰国·曼谷|100.5|7|0|Asia/Bangkok|Bangkok, Thailand
泰国·清迈|98.98|7|0|Asia/Bangkok|Chiang Mai, Thailand
泰国·普吉|98.4|7|0|Asia/Bangkok|Phuket, Thailand
越南·河内|105.84|7|0|Asia/Ho_Chi_Minh|Hanoi, Vietnam
越南·胡志明市|106.63|7|0|Asia/Ho_Chi_Minh|Ho Chi Minh City, Vietnam
印尼·雅加达|106.85|7|1|Asia/Jakarta|Jakarta, Indonesia
印尼·泗水|112.75|7|1|Asia/Jakarta|Surabaya, Indonesia
印尼·棉兰|98.67|7|0|Asia/Jakarta|Medan, Indonesia
印尼·登巴萨|115.22|8|1|Asia/Makassar|Denpasar, Indonesia
菲律宾·马尼拉|120.98|8|0|Asia/Manila|Manila, Philippines
菲律宾·宿务|123.89|8|0|Asia/Manila|Cebu, Philippines
柬埔寨·金边|104.92|7|0|Asia/Phnom_Penh|Phnom Penh, Cambodia
柬埔寨·西哈努克港|103.53|7|0|Asia/Phnom_Penh|Sihanoukville, Cambodia
老挝·万象|102.6|7|0|Asia/Vientiane|Vientiane, Laos
缅甸·仰光|96.16|6.5|0|Asia/Yangon|Yangon, Myanmar
缅甸·曼德勒|96.08|6.5|0|Asia/Yangon|Mandalay, Myanmar
缅甸·内比都|96.13|6.5|0|Asia/Yangon|Naypyidaw, Myanmar
文莱·斯里巴加湾市|114.94|8|0|Asia/Brunei|Bandar Seri Begawan, Brunei
东帝汶·帝力|125.57|9|1|Asia/Dili|Dili, Timor-Leste
朝鲜·平壤|125.75|9|0|Asia/Pyongyang|Pyongyang, North Korea
蒙古·乌兰巴托|106.88|8|0|Asia/Ulaanbaatar|Ulaanbaatar, Mongolia
印度·新德里|77.21|5.5|0|Asia/Kolkata|New Delhi, India
印度·孟买|72.88|5.5|0|Asia/Kolkata|Mumbai, India
印度·班加罗尔|77.59|5.5|0|Asia/Kolkata|Bangalore, India
印度·加尔各答|88.36|5.5|0|Asia/Kolkata|Kolkata, India
巴基斯坦·伊斯兰堡|73.04|5|0|Asia/Karachi|Islamabad, Pakistan
巴基斯坦·卡拉奇|67.01|5|0|Asia/Karachi|Karachi, Pakistan
巴基斯坦·拉合尔|74.35|5|0|Asia/Karachi|Lahore, Pakistan
孟加拉国·达卡|90.41|6|0|Asia/Dhaka|Dhaka, Bangladesh
斯里兰卡·科伦坡|79.85|5.5|0|Asia/Colombo|Colombo, Sri Lanka
尼泊尔·加德满都|85.32|5.75|0|Asia/Kathmandu|Kathmandu, Nepal
不丹·廷布|89.64|6|0|Asia/Thimphu|Thimphu, Bhutan
马尔代夫·马累|73.51|5|0|Indian/Maldives|Male, Maldives
阿富汗·喀布尔|69.17|4.5|0|Asia/Kabul|Kabul, Afghanistan
哈萨克斯坦·阿拉木图|76.93|5|0|Asia/Almaty|Almaty, Kazakhstan
哈萨克斯坦·阿斯塔纳|71.47|5|0|Asia/Almaty|Astana, Kazakhstan
乌兹别克斯坦·塔什干|69.22|5|0|Asia/Tashkent|Tashkent, Uzbekistan
乌兹别克斯坦·撒马尔罕|66.96|5|0|Asia/Samarkand|Samarkand, Uzbekistan
吉尔吉斯斯坦·比什凯克|74.59|6|0|Asia/Bishkek|Bishkek, Kyrgyzstan
塔吉克斯坦·杜尚别|68.78|5|0|Asia/Dushanbe|Dushanbe, Tajikistan
土库曼斯坦·阿什哈巴德|58.38|5|0|Asia/Ashgabat|Ashgabat, Turkmenistan
海外·中东
阿联酋·迪拜|55.31|4|0|Asia/Dubai|Dubai, UAE
阿联酋·阿布扎比|54.4|4|0|Asia/Dubai|Abu Dhabi, UAE
阿联酋·沙迦|55.41|4|0|Asia/Dubai|Sharjah, UAE
沙特·利雅得|46.72|3|0|Asia/Riyadh|Riyadh, Saudi Arabia
沙特·吉达|39.19|3|0|Asia/Riyadh|Jeddah, Saudi Arabia
沙特·麦加|39.83|3|0|Asia/Riyadh|Mecca, Saudi Arabia
沙特·麦地那|39.61|3|0|Asia/Riyadh|Medina, Saudi Arabia
卡塔尔·多哈|51.53|3|0|Asia/Qatar|Doha, Qatar
科威特·科威特城|47.98|3|0|Asia/Kuwait|Kuwait City, Kuwait
巴林·麦纳麦|50.59|3|0|Asia/Bahrain|Manama, Bahrain
阿曼·马斯喀特|58.41|4|0|Asia/Muscat|Muscat, Oman
也门·萨那|44.21|3|0|Asia/Aden|Sanaa, Yemen
以色列·特拉维夫|34.78|2|0|Asia/Jerusalem|Tel Aviv, Israel
以色列·耶路撒冷|35.22|2|0|Asia/Jerusalem|Jerusalem, Israel
以色列·海法|34.99|2|0|Asia/Jerusalem|Haifa, Israel
土耳其·伊斯坦布尔|28.95|3|0|Europe/Istanbul|Istanbul, Turkey
土耳其·安卡拉|32.85|3|0|Europe/Istanbul|Ankara, Turkey
土耳其·伊兹密尔|27.14|3|0|Europe/Istanbul|Izmir, Turkey
伊朗·德黑兰|51.42|3.5|0|Asia/Tehran|Tehran, Iran
伊朗·马什哈德|59.57|3.5|0|Asia/Tehran|Mashhad, Iran
伊朗·伊斯法罕|51.67|3.5|0|Asia/Tehran|Isfahan, Iran
伊拉克·巴格达|44.4|3|0|Asia/Baghdad|Baghdad, Iraq
伊拉克·巴士拉|47.78|3|0|Asia/Baghdad|Basra, Iraq
约旦·安曼|35.95|3|0|Asia/Amman|Amman, Jordan
黎巴嫩·贝鲁特|35.5|2|0|Asia/Beirut|Beirut, Lebanon
叙利亚·大马士革|36.29|3|0|Asia/Damascus|Damascus, Syria
格鲁吉亚·第比利斯|44.83|4|0|Asia/Tbilisi|Tbilisi, Georgia
亚美尼亚·埃里温|44.51|4|0|Asia/Yerevan|Yerevan, Armenia
阿塞拜疆·巴库|49.89|4|0|Asia/Baku|Baku, Azerbaijan
海外·欧洲
英国·伦敦|-0.13|0|0|Europe/London|London, UK
英国·曼彻斯特|-2.24|0|0|Europe/London|Manchester, UK
英国·伯明翰|-1.9|0|0|Europe/London|Birmingham, UK
英国·爱丁堡|-3.2|0|0|Europe/London|Edinburgh, UK
法国·巴黎|2.35|1|0|Europe/Paris|Paris, France
法国·里昂|4.85|1|0|Europe/Paris|Lyon, France
法国·马赛|5.38|1|0|Europe/Paris|Marseille, France
法国·尼斯|7.27|1|0|Europe/Paris|Nice, France
德国·柏林|13.41|1|0|Europe/Berlin|Berlin, Germany
德国·慕尼黑|11.58|1|0|Europe/Berlin|Munich, Germany
德国·法兰克福|8.68|1|0|Europe/Berlin|Frankfurt, Germany
德国·汉堡|9.99|1|0|Europe/Berlin|Hamburg, Germany
意大利·罗马|12.51|1|0|Europe/Rome|Rome, Italy
意大利·米兰|9.19|1|0|Europe/Rome|Milan, Italy
意大利·佛罗伦萨|11.25|1|0|Europe/Rome|Florence, Italy
意大利·威尼斯|12.33|1|0|Europe/Rome|Venice, Italy
西班牙·马德里|-3.7|1|0|Europe/Madrid|Madrid, Spain
西班牙·巴塞罗那|2.16|1|0|Europe/Madrid|Barcelona, Spain
西班牙·塞维利亚|-5.97|1|0|Europe/Madrid|Seville, Spain
葡萄牙·里斯本|-9.13|0|0|Europe/Lisbon|Lisbon, Portugal
葡萄牙·波尔图|-8.61|0|0|Europe/Lisbon|Porto, Portugal
荷兰·阿姆斯特丹|4.89|1|0|Europe/Amsterdam|Amsterdam, Netherlands
荷兰·鹿特丹|4.48|1|0|Europe/Amsterdam|Rotterdam, Netherlands
比利时·布鲁塞尔|4.35|1|0|Europe/Brussels|Brussels, Belgium
卢森堡·卢森堡|6.13|1|0|Europe/Luxembourg|Luxembourg
瑞士·苏黎世|8.55|1|0|Europe/Zurich|Zurich, Switzerland
瑞士·日内瓦|6.15|1|0|Europe/Zurich|Geneva, Switzerland
奥地利·维也纳|16.37|1|0|Europe/Vienna|Vienna, Austria
爱尔兰·都柏林|-6.25|0|0|Europe/Dublin|Dublin, Ireland
瑞典·斯德哥尔摩|18.07|1|0|Europe/Stockholm|Stockholm, Sweden
丹麦·哥本哈根|12.57|1|0|Europe/Copenhagen|Copenhagen, Denmark
挪威·奥斯陆|10.75|1|0|Europe/Oslo|Oslo, Norway
芬兰·赫尔辛基|24.94|2|0|Europe/Helsinki|Helsinki, Finland
冰岛·雷克雅未克|-21.9|0|0|Atlantic/Reykjavik|Reykjavik, Iceland
俄罗斯·莫斯科|37.62|3|0|Europe/Moscow|Moscow, Russia
俄罗斯·圣彼得堡|30.31|3|0|Europe/Moscow|Saint Petersburg, Russia
俄罗斯·叶卡捷琳堡|60.61|5|0|Asia/Yekaterinburg|Yekaterinburg, Russia
俄罗斯·符拉迪沃斯托克|131.87|10|0|Asia/Vladivostok|Vladivostok, Russia
乌克兰·基辅|30.52|2|0|Europe/Kyiv|Kyiv, Ukraine
乌克兰·利沃夫|24.02|2|0|Europe/Kyiv|Lviv, Ukraine
波兰·华沙|21.01|1|0|Europe/Warsaw|Warsaw, Poland
波兰·克拉科夫|19.94|1|0|Europe/Warsaw|Krakow, Poland
捷克·布拉格|14.42|1|0|Europe/Prague|Prague, Czechia
匈牙利·布达佩斯|19.04|1|0|Europe/Budapest|Budapest, Hungary
斯洛伐克·布拉迪斯拉发|17.11|1|0|Europe/Bratislava|Bratislava, Slovakia
罗马尼亚·布加勒斯特|26.11|2|0|Europe/Bucharest|Bucharest, Romania
保加利亚·索菲亚|23.32|2|0|Europe/Sofia|Sofia, Bulgaria
希腊·雅典|23.73|2|0|Europe/Athens|Athens, Greece
塞尔维亚·贝尔格莱德|20.47|1|0|Europe/Belgrade|Belgrade, Serbia
克罗地亚·萨格勒布|15.98|1|0|Europe/Zagreb|Zagreb, Croatia
斯洛文尼亚·卢布尔雅那|14.51|1|0|Europe/Ljubljana|Ljubljana, Slovenia
波黑·萨拉热窝|18.36|1|0|Europe/Sarajevo|Sarajevo, Bosnia and Herzegovina
立陶宛·维尔纽斯|25.28|2|0|Europe/Vilnius|Vilnius, Lithuania
拉脱维亚·里加|24.11|2|0|Europe/Riga|Riga, Latvia
爱沙尼亚·塔林|24.75|2|0|Europe/Tallinn|Tallinn, Estonia
白俄罗斯·明斯克|27.57|3|0|Europe/Minsk|Minsk, Belarus
马耳他·瓦莱塔|14.51|1|0|Europe/Malta|Valletta, Malta
海外·北美
美国·纽约|-74.01|-5|0|America/New_York|New York, USA
美国·洛杉矶|-118.24|-8|0|America/Los_Angeles|Los Angeles, USA
美国·旧金山|-122.42|-8|0|America/Los_Angeles|San Francisco, USA
美国·西雅图|-122.33|-8|0|America/Los_Angeles|Seattle, USA
美国·芝加哥|-87.65|-6|0|America/Chicago|Chicago, USA
美国·休斯顿|-95.36|-6|0|America/Chicago|Houston, USA
美国·波士顿|-71.06|-5|0|America/New_York|Boston, USA
美国·华盛顿|-77.04|-5|0|America/New_York|Washington, USA
美国·迈阿密|-80.19|-5|0|America/New_York|Miami, USA
美国·亚特兰大|-84.39|-5|0|America/New_York|Atlanta, USA
美国·达拉斯|-96.81|-6|0|America/Chicago|Dallas, USA
美国·费城|-75.16|-5|0|America/New_York|Philadelphia, USA
美国·圣地亚哥|-117.16|-8|0|America/Los_Angeles|San Diego, USA
美国·拉斯维加斯|-115.14|-8|0|America/Los_Angeles|Las Vegas, USA
美国·凤凰城|-112.07|-7|0|America/Phoenix|Phoenix, USA
美国·丹佛|-104.98|-7|0|America/Denver|Denver, USA
美国·檀香山|-157.86|-10|0|Pacific/Honolulu|Honolulu, USA
美国·安克雷奇|-149.9|-9|0|America/Anchorage|Anchorage, USA
加拿大·多伦多|-79.42|-5|0|America/Toronto|Toronto, Canada
加拿大·温哥华|-123.12|-8|0|America/Vancouver|Vancouver, Canada
加拿大·蒙特利尔|-73.57|-5|0|America/Toronto|Montreal, Canada
加拿大·卡尔加里|-114.09|-7|0|America/Edmonton|Calgary, Canada
加拿大·渥太华|-75.7|-5|0|America/Toronto|Ottawa, Canada
加拿大·埃德蒙顿|-113.47|-7|0|America/Edmonton|Edmonton, Canada
墨西哥·墨西哥城|-99.13|-6|0|America/Mexico_City|Mexico City, Mexico
墨西哥·瓜达拉哈拉|-103.39|-6|0|America/Mexico_City|Guadalajara, Mexico
墨西哥·蒙特雷|-100.32|-6|0|America/Monterrey|Monterrey, Mexico
墨西哥·蒂华纳|-117|-8|0|America/Tijuana|Tijuana, Mexico
墨西哥·坎昆|-86.85|-5|0|America/Cancun|Cancun, Mexico
海外·中南美
巴西·圣保罗|-46.64|-3|1|America/Sao_Paulo|Sao Paulo, Brazil
巴西·里约热内卢|-43.18|-3|1|America/Sao_Paulo|Rio de Janeiro, Brazil
巴西·巴西利亚|-47.93|-3|1|America/Sao_Paulo|Brasilia, Brazil
巴西·萨尔瓦多|-38.51|-3|1|America/Bahia|Salvador, Brazil
巴西·玛瑙斯|-60.02|-4|1|America/Manaus|Manaus, Brazil
阿根廷·布宜诺斯艾利斯|-58.38|-3|1|America/Argentina/Buenos_Aires|Buenos Aires, Argentina
阿根廷·科尔多瓦|-64.18|-3|1|America/Argentina/Cordoba|Cordoba, Argentina
智利·圣地亚哥|-70.65|-4|1|America/Santiago|Santiago, Chile
智利·瓦尔帕莱索|-71.63|-4|1|America/Santiago|Valparaiso, Chile
秘鲁·利马|-77.03|-5|1|America/Lima|Lima, Peru
秘鲁·库斯科|-71.97|-5|1|America/Lima|Cusco, Peru
哥伦比亚·波哥大|-74.08|-5|0|America/Bogota|Bogota, Colombia
哥伦比亚·麦德林|-75.56|-5|0|America/Bogota|Medellin, Colombia
哥伦比亚·卡利|-76.52|-5|0|America/Bogota|Cali, Colombia
委内瑞拉·加拉加斯|-66.88|-4|0|America/Caracas|Caracas, Venezuela
厄瓜多尔·基多|-78.47|-5|1|America/Guayaquil|Quito, Ecuador
厄瓜多尔·瓜亚基尔|-79.89|-5|1|America/Guayaquil|Guayaquil, Ecuador
玻利维亚·拉巴斯|-68.15|-4|1|America/La_Paz|La Paz, Bolivia
玻利维亚·圣克鲁斯|-63.18|-4|1|America/La_Paz|Santa Cruz, Bolivia
乌拉圭·蒙得维的亚|-56.19|-3|1|America/Montevideo|Montevideo, Uruguay
巴拉圭·亚松森|-57.65|-3|1|America/Asuncion|Asuncion, Paraguay
圭亚那·乔治敦|-58.16|-4|0|America/Guyana|Georgetown, Guyana
苏里南·帕拉马里博|-55.17|-3|0|America/Paramaribo|Paramaribo, Suriname
古巴·哈瓦那|-82.38|-5|0|America/Havana|Havana, Cuba
多米尼加·圣多明各|-69.89|-4|0|America/Santo_Domingo|Santo Domingo, Dominican Republic
牙买加·金斯敦|-76.79|-5|0|America/Jamaica|Kingston, Jamaica
海地·太子港|-72.34|-5|0|America/Port-au-Prince|Port-au-Prince, Haiti
波多黎各·圣胡安|-66.11|-4|0|America/Puerto_Rico|San Juan, Puerto Rico
巴拿马·巴拿马城|-79.52|-5|0|America/Panama|Panama City, Panama
哥斯达黎加·圣何塞|-84.08|-6|0|America/Costa_Rica|San Jose, Costa Rica
危地马拉·危地马拉城|-90.51|-6|0|America/Guatemala|Guatemala City, Guatemala
洪都拉斯·特古西加尔巴|-87.21|-6|0|America/Tegucigalpa|Tegucigalpa, Honduras
萨尔瓦多·圣萨尔瓦多|-89.19|-6|0|America/El_Salvador|San Salvador, El Salvador
尼加拉瓜·马那瓜|-86.25|-6|0|America/Managua|Managua, Nicaragua
海外·非洲
南非·约翰内斯堡|28.04|2|1|Africa/Johannesburg|Johannesburg, South Africa
南非·开普敦|18.42|2|1|Africa/Johannesburg|Cape Town, South Africa
埃及·开罗|31.25|2|0|Africa/Cairo|Cairo, Egypt
埃及·亚历山大|29.92|2|0|Africa/Cairo|Alexandria, Egypt
尼日利亚·拉各斯|3.39|1|0|Africa/Lagos|Lagos, Nigeria
尼日利亚·阿布贾|7.5|1|0|Africa/Lagos|Abuja, Nigeria
肯尼亚·内罗毕|36.82|3|1|Africa/Nairobi|Nairobi, Kenya
肯尼亚·蒙巴萨|39.66|3|1|Africa/Nairobi|Mombasa, Kenya
埃塞俄比亚·亚的斯亚贝巴|38.75|3|0|Africa/Addis_Ababa|Addis Ababa, Ethiopia
摩洛哥·卡萨布兰卡|-7.61|1|0|Africa/Casablanca|Casablanca, Morocco
摩洛哥·拉巴特|-6.83|1|0|Africa/Casablanca|Rabat, Morocco
摩洛哥·马拉喀什|-8|1|0|Africa/Casablanca|Marrakesh, Morocco
阿尔及利亚·阿尔及尔|3.09|1|0|Africa/Algiers|Algiers, Algeria
突尼斯·突尼斯市|10.17|1|0|Africa/Tunis|Tunis, Tunisia
利比亚·的黎波里|13.19|2|0|Africa/Tripoli|Tripoli, Libya
苏丹·喀土穆|32.53|2|0|Africa/Khartoum|Khartoum, Sudan
坦桑尼亚·达累斯萨拉姆|39.27|3|1|Africa/Dar_es_Salaam|Dar es Salaam, Tanzania
乌干达·坎帕拉|32.58|3|0|Africa/Kampala|Kampala, Uganda
加纳·阿克拉|-0.2|0|0|Africa/Accra|Accra, Ghana
科特迪瓦·阿比让|-4|0|0|Africa/Abidjan|Abidjan, Ivory Coast
塞内加尔·达喀尔|-17.44|0|0|Africa/Dakar|Dakar, Senegal
喀麦隆·杜阿拉|9.7|1|0|Africa/Douala|Douala, Cameroon
喀麦隆·雅温得|11.52|1|0|Africa/Douala|Yaounde, Cameroon
刚果（金）·金沙萨|15.31|1|1|Africa/Kinshasa|Kinshasa, DR Congo
安哥拉·罗安达|13.23|1|1|Africa/Luanda|Luanda, Angola
赞比亚·卢萨卡|28.29|2|1|Africa/Lusaka|Lusaka, Zambia
津巴布韦·哈拉雷|31.05|2|1|Africa/Harare|Harare, Zimbabwe
莫桑比克·马普托|32.58|2|1|Africa/Maputo|Maputo, Mozambique
马达加斯加·塔那那利佛|47.54|3|1|Indian/Antananarivo|Antananarivo, Madagascar
毛里求斯·路易港|57.5|4|1|Indian/Mauritius|Port Louis, Mauritius
海外·大洋洲
澳大利亚·悉尼|151.21|10|1|Australia/Sydney|Sydney, Australia
澳大利亚·墨尔本|144.96|10|1|Australia/Melbourne|Melbourne, Australia
澳大利亚·布里斯班|153.03|10|1|Australia/Brisbane|Brisbane, Australia
澳大利亚·珀斯|115.86|8|1|Australia/Perth|Perth, Australia
澳大利亚·阿德莱德|138.6|9.5|1|Australia/Adelaide|Adelaide, Australia
澳大利亚·堪培拉|149.13|10|1|Australia/Sydney|Canberra, Australia
澳大利亚·黄金海岸|153.43|10|1|Australia/Brisbane|Gold Coast, Australia
澳大利亚·凯恩斯|145.77|10|1|Australia/Brisbane|Cairns, Australia
澳大利亚·霍巴特|147.33|10|1|Australia/Hobart|Hobart, Australia
澳大利亚·达尔文|130.84|9.5|1|Australia/Darwin|Darwin, Australia
新西兰·奥克兰|174.76|12|1|Pacific/Auckland|Auckland, New Zealand
新西兰·惠灵顿|174.78|12|1|Pacific/Auckland|Wellington, New Zealand
新西兰·基督城|172.63|12|1|Pacific/Auckland|Christchurch, New Zealand
斐济·苏瓦|178.44|12|1|Pacific/Fiji|Suva, Fiji
巴布亚新几内亚·莫尔兹比港|147.15|10|1|Pacific/Port_Moresby|Port Moresby, Papua New Guinea
萨摩亚·阿皮亚|-171.77|13|1|Pacific/Apia|Apia, Samoa
汤加·努库阿洛法|-175.2|13|1|Pacific/Tongatapu|Nuku'alofa, Tonga
瓦努阿图·维拉港|168.31|11|1|Pacific/Efate|Port Vila, Vanuatu
所罗门群岛·霍尼亚拉|159.95|11|1|Pacific/Guadalcanal|Honiara, Solomon Islands
新喀里多尼亚·努美阿|166.45|11|1|Pacific/Noumea|Noumea, New Caledonia
法属波利尼西亚·帕皮提|-149.57|-10|1|Pacific/Tahiti|Papeete, French Polynesia
基里巴斯·塔拉瓦|172.98|12|0|Pacific/Tarawa|Tarawa, Kiribati
美国·关岛|144.75|10|0|Pacific/Guam|Guam, USA
`
