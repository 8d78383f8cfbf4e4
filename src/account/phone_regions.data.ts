/**
 * Where phones are from: region, calling code, names, the numbers that mobile phones have there without the code, and an
 * example. `0` at the end: people put a 0 before the number inside the country.
 */
export const PHONE_REGIONS = String.raw`
CN 86 中国大陆|Chinese mainland 1[3-9]\d{9} 13812345678
HK 852 中国香港|Hong Kong (China) [4-9]\d{7} 51234567
MO 853 中国澳门|Macao (China) 6\d{7} 66123456
TW 886 中国台湾|Taiwan (China) 9\d{8} 912345678 0
SG 65 新加坡|Singapore [89]\d{7} 81234567
MY 60 马来西亚|Malaysia 1\d{8,9} 123456789 0
US 1 美国|United States [2-9]\d{2}[2-9]\d{6} 2015550123
CA 1 加拿大|Canada [2-9]\d{2}[2-9]\d{6} 5062345678
GB 44 英国|United Kingdom 7\d{9} 7400123456 0
AU 61 澳大利亚|Australia 4\d{8} 412345678 0
NZ 64 新西兰|New Zealand 2\d{7,9} 211234567 0
JP 81 日本|Japan [6-9]0\d{8} 9012345678 0
KR 82 韩国|South Korea 1\d{8,9} 1020000000 0
TH 66 泰国|Thailand (14|[689]\d)\d{7} 812345678 0
VN 84 越南|Vietnam [35789]\d{8} 912345678 0
PH 63 菲律宾|Philippines 9\d{9} 9051234567 0
ID 62 印度尼西亚|Indonesia 8\d{8,11} 812345678 0
KH 855 柬埔寨|Cambodia [1-9]\d{7,8} 91234567 0
MM 95 缅甸|Myanmar 9\d{7,9} 92123456 0
LA 856 老挝|Laos 20\d{8}|30\d{7,8} 2023123456 0
BN 673 文莱|Brunei [78]\d{6} 7123456
MN 976 蒙古|Mongolia [5-9]\d{7} 88123456
IN 91 印度|India [6-9]\d{9} 8123456789 0
PK 92 巴基斯坦|Pakistan 3\d{9} 3012345678 0
BD 880 孟加拉国|Bangladesh (1[13-9]|3[78]|44|6[46])\d{8} 1812345678 0
LK 94 斯里兰卡|Sri Lanka 7\d{8} 712345678 0
NP 977 尼泊尔|Nepal 9[0678]\d{8} 9841234567 0
AE 971 阿联酋|United Arab Emirates 5\d{8} 501234567 0
SA 966 沙特阿拉伯|Saudi Arabia 5\d{8} 512345678 0
QA 974 卡塔尔|Qatar [3-7]\d{7} 33123456
IL 972 以色列|Israel 5\d{8} 502345678 0
TR 90 土耳其|Türkiye 5\d{9} 5012345678 0
RU 7 俄罗斯|Russia 9\d{9} 9123456789 0
KZ 7 哈萨克斯坦|Kazakhstan 7\d{9} 7710009998 0
DE 49 德国|Germany 1[567]\d{8,10} 15123456789 0
FR 33 法国|France [67]\d{8} 612345678 0
IT 39 意大利|Italy 3\d{8,10} 3123456789
ES 34 西班牙|Spain [67]\d{8} 612345678
PT 351 葡萄牙|Portugal 9\d{8} 912345678
NL 31 荷兰|Netherlands 6\d{8} 612345678 0
BE 32 比利时|Belgium 4\d{8} 470123456 0
CH 41 瑞士|Switzerland (6[89]|7[2-9])\d{7} 781234567 0
AT 43 奥地利|Austria 6\d{6,12} 664123456 0
IE 353 爱尔兰|Ireland 8\d{8} 850123456 0
SE 46 瑞典|Sweden 7\d{8} 701234567 0
NO 47 挪威|Norway [49]\d{7} 40612345
DK 45 丹麦|Denmark [2-9]\d{7} 32123456
FI 358 芬兰|Finland (4\d|50)\d{4,8} 412345678 0
PL 48 波兰|Poland [4-8]\d{8} 512345678
GR 30 希腊|Greece (6[89]|94)\d{8} 6912345678
CZ 420 捷克|Czechia [67]\d{8} 601123456
HU 36 匈牙利|Hungary ([2357]0|31)\d{7} 201234567 0
UA 380 乌克兰|Ukraine [3-9]\d{8} 501234567 0
ZA 27 南非|South Africa [678]\d{8}|8[1-4]\d{3,7} 711234567 0
EG 20 埃及|Egypt 1[0125]\d{8} 1001234567 0
NG 234 尼日利亚|Nigeria [789][01]\d{8} 8021234567 0
KE 254 肯尼亚|Kenya [17]\d{8} 712123456 0
BR 55 巴西|Brazil [1-9]{2}(9\d{8}|7\d{7}) 11961234567 0
MX 52 墨西哥|Mexico \d{10} 2221234567
AR 54 阿根廷|Argentina \d{10}|9\d{10} 91123456789 0
CL 56 智利|Chile [2-9]\d{8} 961234567
CO 57 哥伦比亚|Colombia 3\d{9} 3211234567
PE 51 秘鲁|Peru 9\d{8} 912345678
`
