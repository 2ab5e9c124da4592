/** Countries and regions in the order of their English names. Only the test page `tests/componentPages/countries.vue`
 *  uses them. */

interface Country {
  /** The dialling prefix, such as "0086". Several countries may share one. */
  area_code: string
  /**
   * The entry's own id, not its position: Angola has 1 but is the fifth entry, so it can't be used
   * as an array index. It also tells apart countries with the same dialling prefix, such as Canada
   * (32), Puerto Rico (138) and the United States (183), which all have 1.
   */
  country_id: number
  /**
   * True if the entry has a fifth field. Most entries stop after the dialling prefix and get
   * false, so a new entry needs the mark only if it should be true.
   */
  forbid: boolean
  /**
   * The third field of an entry, although it comes before the English name in this type.
   */
  name_cn: string
  /**
   * The second field of an entry. The rows aren't sorted in code, so a new entry has to be put at
   * its alphabetical place in the table by hand.
   */
  name_en: string
}

// Each entry: id, English name, Chinese name, dialling prefix, and "x" for `forbid`, which nothing in the app reads.
const table = `2|Afghanistan|阿富汗|93|x;3|Albania|阿尔巴尼亚|355;4|Algeria|阿尔及利亚|213
5|Andorra|安道尔共和国|376;1|Angola|安哥拉|244;6|Anguilla|安圭拉岛|1264
7|Antigua and Barbuda|安提瓜和巴布达|1268;8|Argentina|阿根廷|54;9|Armenia|亚美尼亚|374
194|Aruba|阿鲁巴|297;10|Ascension|阿森松|247;11|Australia|澳大利亚|61
195|Australian overseas territories|澳大利亚海外领地|672;12|Austria|奥地利|43;13|Azerbaijan|阿塞拜疆|994
14|Bahamas|巴哈马|1242;15|Bahrain|巴林|973;16|Bangladesh|孟加拉国|880|x
17|Barbados|巴巴多斯|1246;18|Belarus|白俄罗斯|375;19|Belgium|比利时|32
20|Belize|伯利兹|501;21|Benin|贝宁|229;22|Bermuda|百慕大群岛|1441
196|Bhutan|不丹|975;23|Bolivia|玻利维亚|591;197|Bosnia and Herzegovina|波斯尼亚和黑塞哥维那|387
24|Botswana|博茨瓦纳|267;25|Brazil|巴西|55;229|British Virgin Islands|英属维尔京群岛|1284
26|Brunei|文莱|673;27|Bulgaria|保加利亚|359;28|Burkina Faso|布基纳法索|226
30|Burundi|布隆迪|257;85|Cambodia|柬埔寨|855;31|Cameroon|喀麦隆|237|x
32|Canada|加拿大|1|x;198|Cape Verde|佛得角|238;33|Cayman Islands|开曼群岛|1345
34|Central African Republic|中非共和国|236|x;35|Chad|乍得|235|x;36|Chile|智利|56
37|China|中国大陆|86|x;38|Colombia|哥伦比亚|57;199|Comoros Islands|科摩罗群岛|269
39|Congo|刚果|243|x;40|Cook Islands.|库克群岛|682;41|Costa Rica|哥斯达黎加|506
200|Croatia|克罗地亚|385;42|Cuba|古巴|53|x;43|Cyprus|塞浦路斯|357
44|Czech Republic|捷克|420;45|Denmark|丹麦|45;201|Diego Garcia|迭戈加西亚群岛|246
46|Djibouti|吉布提|253;232|Dominica|多米尼克国|1767;47|Dominican Republic|多米尼加共和国|1809
202|East Timor|东帝汶|670;48|Ecuador|厄瓜多尔|593;49|Egypt|埃及|20
50|El Salvador|萨尔瓦多|503;230|Emirate of Dubai|迪拜酋长国|9714;203|Equatorial Guinea|赤道几内亚|240
204|Eritrea|厄立特里亚|291;51|Estonia|爱沙尼亚|372;52|Ethiopia|埃塞俄比亚|251
205|Falkland Islands|福克兰群岛|500;206|Faroe Islands|法罗群岛|298;53|Fiji|斐济|679
54|Finland|芬兰|358;55|France|法国|33;56|French Guiana|法属圭亚那|594
136|French Polynesia|法属玻利尼西亚|689;57|Gabon|加蓬|241;58|Gambia|冈比亚|220
59|Georgia|格鲁吉亚|995;60|Germany|德国|49;61|Ghana|加纳|233
62|Gibraltar|直布罗陀|350;63|Greece|希腊|30;207|Greenland|格陵兰岛|299
64|Grenada|格林纳达|1473;208|Guadeloupe|瓜德罗普|590;65|Guam|关岛|1671
66|Guatemala|危地马拉|502;67|Guinea|几内亚|224|x;209|Guinea-Bissau|几内亚比绍|245
68|Guyana|圭亚那|592;69|Haiti|海地|509;70|Honduras|洪都拉斯|504
71|Hong Kong (China)|中国香港|852;72|Hungary|匈牙利|36;73|Iceland|冰岛|354
74|India|印度|91;75|Indonesia|印度尼西亚|62;76|Iran|伊朗|98|x
77|Iraq|伊拉克|964|x;78|Ireland|爱尔兰|353;235|Isle of Man|马恩岛|441624
79|Israel|以色列|972;80|Italy|意大利|39;81|Ivory Coast|科特迪瓦|225|x
82|Jamaica|牙买加|1876;83|Japan|日本|81|x;231|Jersey|泽西|44
84|Jordan|约旦|962;86|Kazakhstan|哈萨克斯坦|7;87|Kenya|肯尼亚|254
210|Kiribati|基里巴斯|686;88|Korea|韩国|82;234|Kosovo|科索沃|383
89|Kuwait|科威特|965;90|Kyrgyzstan|吉尔吉斯坦|996;91|Laos|老挝|856
92|Latvia|拉脱维亚|371;93|Lebanon|黎巴嫩|961|x;94|Lesotho|莱索托|266
95|Liberia|利比里亚|231|x;96|Libya|利比亚|218|x;97|Liechtenstein|列支敦士登|423
98|Lithuania|立陶宛|370;99|Luxembourg|卢森堡|352;211|Macedonia|马其顿|389
101|Madagascar|马达加斯加|261;102|Malawi|马拉维|265;103|Malaysia|马来西亚|60
104|Maldives|马尔代夫|960;105|Mali|马里|223;106|Malta|马耳他|356
107|Mariana Islands|马里亚那群岛|223;212|Marshall Islands|马绍尔群岛|692;108|Martinique|马提尼克|596
213|Mauritania|毛里塔尼亚|222;109|Mauritius|毛里求斯|230;110|Mexico|墨西哥|52
214|Micronesia|密克罗尼西亚|691;111|Moldova|摩尔多瓦|373;112|Monaco|摩纳哥|377
113|Mongolia|蒙古|976;215|Montenegro|黑山|382;114|Montserrat|蒙特塞拉特岛|1664
115|Morocco|摩洛哥|212;116|Mozambique|莫桑比克|258;29|Myanmar|缅甸|95|x
117|Namibia|纳米比亚|264;118|Nauru|瑙鲁|674;119|Nepal|尼泊尔|977
120|Netheriands Antilles|荷属安的列斯|599;121|Netherlands|荷兰|31;216|New Caledonia|新喀里多尼亚|687
122|New Zealand|新西兰|64;123|Nicaragua|尼加拉瓜|505;124|Niger|尼日尔|227
125|Nigeria|尼日利亚|234;217|Niue|纽埃岛|683;126|North Korea|朝鲜|850|x
127|Norway|挪威|47;128|Oman|阿曼|968;129|Pakistan|巴基斯坦|92
218|Palau|帕劳|680;219|Palestine|巴勒斯坦|970;130|Panama|巴拿马|507
131|Papua New Guinea|巴布亚新几内亚|675;132|Paraguay|巴拉圭|595;133|Peru|秘鲁|51
134|Philippines|菲律宾|63;135|Poland|波兰|48;137|Portugal|葡萄牙|351
138|Puerto Rico|波多黎各|1;139|Qatar|卡塔尔|974;140|Reunion|留尼旺|262
141|Romania|罗马尼亚|40;142|Russia|俄罗斯|7;220|Rwanda|卢旺达|250
233|Saint Kitts and Nevis|圣基茨和尼维斯|1869;222|Saint Pierre and Miquelon|圣皮埃尔和密克隆群岛|508;144|Saint Vincent|圣文森特岛|1784
145|Samoa Eastern|东萨摩亚(美)|684;146|Samoa Western|西萨摩亚|685;147|San Marino|圣马力诺|378
148|Sao Tome and Principe|圣多美和普林西比|239;149|Saudi Arabia|沙特阿拉伯|966;150|Senegal|塞内加尔|221
223|Serbia|塞尔维亚|381;151|Seychelles|塞舌尔|248;152|Sierra Leone|塞拉利昂|232
153|Singapore|新加坡|65|x;154|Slovakia|斯洛伐克|421;155|Slovenia|斯洛文尼亚|386
156|Solomon Islands|所罗门群岛|677;157|Somalia|索马里|252|x;158|South Africa|南非|27
159|Spain|西班牙|34;160|Sri Lanka|斯里兰卡|94;221|St.Helena|圣赫勒拿岛|290
161|St.Lucia|圣卢西亚|1758;162|St.Vincent|圣文森特|1784;163|Sudan|苏丹|249|x
164|Suriname|苏里南|597;165|Swaziland|斯威士兰|268;166|Sweden|瑞典|46
167|Switzerland|瑞士|41;168|Syria|叙利亚|963|x;169|Taiwan (China)|中国台湾|886
170|Tajikistan|塔吉克斯坦|992;171|Tanzania|坦桑尼亚|255;172|Thailand|泰国|66
173|Togo|多哥|228;224|Tokelau|托克劳群岛|690;174|Tonga|汤加|676
175|Trinidad and Tobago|特立尼达和多巴哥|1868;176|Tunisia|突尼斯|216;177|Turkey|土耳其|90
178|Turkmenistan|土库曼斯坦|993;225|Tuvalu|图瓦卢|688;179|Uganda|乌干达|256
180|Ukraine|乌克兰|380;181|United Arab Emirates|阿拉伯联合酋长国|971;182|United Kingdom|英国|44
183|United States of America|美国|1|x;184|Uruguay|乌拉圭|598;185|Uzbekistan|乌兹别克斯坦|998
226|Vanuatu|瓦努阿图|678;227|Vatican City|梵蒂冈城|379;186|Venezuela|委内瑞拉|58|x
187|Vietnam|越南|84;228|Wallis and Futuna|瓦利斯和富图纳|681;188|Yemen|也门|967|x
189|Yugoslavia|南斯拉夫|338;192|Zaire|扎伊尔|243;193|Zambia|赞比亚|260
191|Zimbabwe|津巴布韦|263|x`

/**
 * Splits at semicolons and at line breaks, since a line of the table holds up to three entries.
 * Nothing is trimmed or skipped: a line break after the last entry would add a row with
 * `country_id` 0 and `area_code` "00undefined", and a semicolon at the end of a line would do the
 * same. This is why the text starts right after the opening backtick and ends right before the
 * closing one. The work is done once, when the module loads.
 */
export const countries: readonly Country[] = table.split(/[;\n]/).map((row) => {
  // Fields are taken by position, so a name can't contain "|", ";" or a line break without
  // shifting what follows. The empty defaults only apply to a row with too few fields. In an entry
  // with four fields `mark` is undefined.
  const [id, name_en = '', name_cn = '', code, mark] = row.split('|')
  // `37|China|中国大陆|86|x` gives `area_code` "0086", `country_id` 37 and `forbid` true;
  // `3|Albania|阿尔巴尼亚|355` gives "00355", 3 and false. The table therefore holds prefixes without
  // leading zeros, and the result stays a string because a number would lose them. `Boolean` tests
  // only whether the mark is non-empty, so "0" or "false" in that field would also count as true.
  return { area_code: `00${code}`, country_id: Number(id), forbid: Boolean(mark), name_cn, name_en }
})
