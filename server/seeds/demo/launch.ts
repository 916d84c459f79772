/** The room in which the new lamp is brought to market: 120 messages over ten days. */
export const launch = `
== 10d 09:32
* room_changed_topic hejing 晨雾灯 · 倒计时上市
hejing: 早，晨雾灯正式进入上市倒计时。以后进度、问题、决定都放这个群，私聊里说的也麻烦同步一句过来
hejing: 先对一下时间：\\n- **下周二** 包装定稿\\n- **下周四** 开放预约\\n- **下下周一** 首批发货
+ pin
demo: 收到。我这边今天把卖点文档最后过一遍
luoyi: 硬件就剩亮度曲线了，低亮度那一段还有点跳
tangwei: 预约页的文案我等晓舟的文档，大概几点能有？
demo: 下午三点前
tangwei: 好嘞
second: 包装我出了两版，中午前发出来大家看看
duanlei: 提醒一下，包装厂周五之前要最终文件，晚了就得排到下一批
second: 记下了，不会晚
pengfei: 首批多少台？我得提前腾货架
hejing: 先按 800 台准备
pengfei: 行，那 B 区给你们留着
== 10d 15:04
demo: 卖点文档写好了，核心就三句话：\\n1. 比闹钟早 30 分钟亮起来\\n2. 不用手机也能调\\n3. 睡前能陪你读十页书
tangwei: 第三句好，我想拿来做标题
caoxin: 我也喜欢第三句，有画面
hejing: "不用手机也能调" 会不会让人以为没有 App？
demo: 有道理，改成 "旋钮一转就能调，App 里可以更细"
hejing: 这样清楚
xumeng: App 这边先说一下，定时最多支持 7 组，文案别写 "无限"
tangwei: 好险，我刚准备写
+ laughing xumeng demo
== 8d 10:11
second: 包装两版都打样了，左边是牛皮纸盒，右边是白卡
second: 我自己偏向牛皮纸，环保，也和灯的感觉搭
alex.chen: +1 for kraft，白卡运输容易脏
duanlei: 成本差不多，牛皮纸每个便宜三毛
pengfei: 从仓库角度也投牛皮纸，白盒子磨两下就显旧，客户会以为是二手的
fanghai: 那就牛皮纸。盒子里记得放一张手写感的小卡片，别印满广告
second: 好的方总，卡片我今天画
> caoxin: 卡片的字我来写？
> second: 太好了，二十个字以内，留一点空白
> caoxin: "天亮之前，先有一点光。" 怎么样
> second: 就它了
+ heart second demo tangwei
demo: 说明书能不能做成一页？上一款那本没人看
luoyi: 可以，但安全说明必须保留，大概占半页
demo: 那正面三步上手，背面安全说明
second: 没问题
== 8d 16:40
luoyi: 低亮度跳变找到原因了，是驱动芯片在 3% 以下分辨率不够
luoyi: 两个办法：换芯片，成本加一块二，还得等两周；或者固件里做抖动，肉眼看不出来
demo: 抖动会不会频闪？睡前灯最怕这个
luoyi: 频率放到 3 kHz 以上，手机拍也拍不出条纹。明天我拿仪器测一下，给你们数据
fanghai: 先测。不过关就等两周，这个地方不能将就
muhan: 我这边有频闪仪，明天上午一起测吧
luoyi: 好，九点半实验室见
== 7d 11:26
muhan: 测完了，1% 到 100% 全程波动深度低于 0.8%，远低于标准要求
luoyi: 🎉 不用换芯片了
demo: 太好了！辛苦二位
hejing: 这个数据能不能写进详情页？
muhan: 可以，但要写明测试条件，我整理一份给薇薇
tangwei: 谢谢穆姐，我等你的
xumeng: 顺便说一下，App 里的 "日出" 动画跟灯的曲线对上了，现在看着是同步的
second: 刚试了，真的很舒服，像窗帘慢慢拉开
+ sunrise demo luoyi xumeng
* discussion-created demo sunrise-curve 日出曲线要不要让用户自己调
== 6d 14:02
bailu: 产品图今天拍完，先放一张没修的给大家过过瘾
bailu: {lamp} 没有补光，只靠灯自己
tangwei: 哇
hejing: 这张可以直接当主图了
second: 桌面的木色再暖一点点就更好
bailu: 后期调，明早给全套
caoxin: 能多给我几张竖版的吗？发笔记用
bailu: 有，拍了二十多张竖的
demo: @bailu 背面接口也来一张吧，总有人问充电口在哪
bailu: 好，明天补拍
== 5d 09:48
hejing: 今天定价。成本段磊昨天发了，建议 299 或者 329
tangwei: 竞品大多在 259 到 399 之间
qiuyue: 按 299 算，首批 800 台加上推广费，刚好不亏；329 有一点余量处理售后
demo: 我倾向 329，预约价 299，限前 500 名
hejing: 这个好，预约的人有实惠，后面也不用再打折
fanghai: 同意。以后别搞先涨后降那一套，价格写清楚就行
agent: 那客服话术我按这个写：预约 299，正式 329，半年内不降价
fanghai: "半年内不降价" 可以写，降了就退差价
agent: 明白，我把退差价的流程也加上
qiuyue: 流程发我一份，退款那边要对得上账
== 5d 17:20
duanlei: 包装文件厂里收到了，下周二出第一批盒子
duanlei: 另外电源适配器供应商说要晚两天，我在催
hejing: 会影响首批发货吗？
duanlei: 目前不会，留了三天缓冲。再晚就危险了
pengfei: 灯先入库没问题，适配器到了我们加个班一起装
hejing: 有变化第一时间说，我好调整预约页上的发货时间
== 4d 10:15
tangwei: 预约页上线测试版了，大家帮忙点一点，有问题直接在这里说
xumeng: 安卓上那个按钮被底部导航挡住一半
gaoyuan: 手机号多输一个空格会报错，我这边改成自动去掉
second: 标题在小屏上换行换得不好看，"先有一" 断开了
tangwei: 记了三条，还有吗？
weichen: 客户问得最多的是能不能开发票，页面上没写
tangwei: 好，加到常见问题里
demo: 预约成功那一页，建议直接告诉大家哪天发货，不要写 "尽快"
tangwei: 改好了，你们刷新看看
xumeng: 按钮正常了 👍
== 3d 10:00
hejing: 预约正式开放！
tangwei: 公众号和社群都发了，先等第一波
demo: 紧张，手心出汗
gaoyuan: 服务器稳得很，放心
tangwei: 半小时 86 个！
hejing: 比上一款整天的都多
+ tada demo second gaoyuan fanghai
agent: 客服这边进来二十多个咨询，一半问能不能当小夜灯用
demo: 可以的，最低亮度一整晚也就 0.02 度电
agent: 这个数字好，我加进快捷回复
songyu: 店里也摆了样机，今天有三位客人当场扫码预约
hejing: 样机别断电，关店前调到最暗就行
songyu: 好的，正好当夜灯看店
== 2d 18:05
tangwei: {chart} 这几天的预约人数，今天又涨了一截
fanghai: 不错，大家辛苦了。周五下午茶我请
yezi: 好耶！
second: 我要杨枝甘露
hejing: 别光顾着喝的，明天上午把首批发货的安排过一遍
== 1d 09:40
hejing: 过一下首批发货，有问题的现在说
pengfei: 灯到了 620 台，剩下 180 台明天到。人手够
duanlei: 适配器今天下午到，已经在路上了
muhan: 抽检安排在今晚，按 5% 抽，不合格率超过 1% 就全检
agent: 发货短信模板写好了，等运单号接口
gaoyuan: 接口今天下班前给
demo: 我来写一封给前 500 名用户的感谢信，明天中午发给大家看
demo: 下周一需要我去仓库帮忙贴单吗？
pengfei: 来！管饭
fanghai: 我也去，搬箱子算我一个
== 48m
pengfei: {shelves} 适配器入库了，数量对，外观也没问题
-- unread
muhan: 抽检 31 台，全部合格
hejing: 太好了，那就按原计划，下周一早上九点开始发
second: @demo 感谢信的排版我留好了位置，文字写完直接发我就行
`;
