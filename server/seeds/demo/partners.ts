/*
 * Turns a compact table of names into people for the workspace and adds two with far longer names.
 * The usernames are exported separately, in the same order, for use as room members or the like.
 */
import type { Person } from '../accounts';

/** Shopkeepers who sell the lamps in one province, where this family name is everywhere. */
const names = `
linwei 伟 福州 · linfang 芳 福州 · linjianguo 建国 福州 · linmeihua 美华 福州 · linyifan 一帆 福州 · linzihan 子涵 福州
linqiang 强 厦门 · linxiuying 秀英 厦门 · linhaitao 海涛 厦门 · linyating 雅婷 厦门 · linzhiming 志明 厦门
linshufen 淑芬 泉州 · linwenbin 文彬 泉州 · linlihua 丽华 泉州 · linguoqiang 国强 泉州 · linxiaoling 小玲 泉州
linzhenhui 振辉 漳州 · linyuzhen 玉珍 漳州 · linjiahao 家豪 漳州 · linbaozhu 宝珠 漳州 · linchangqing 长青 漳州
linmingzhe 明哲 莆田 · linchunyan 春燕 莆田 · linsiyuan 思远 莆田 · linaihua 爱华 莆田 · linjinshan 金山 莆田
linyongfu 永福 龙岩 · linxueqin 雪琴 龙岩 · lindehua 德华 龙岩 · linshuiying 水英 龙岩 · linruoxi 若溪 龙岩
linguangming 光明 三明 · lincuiping 翠萍 三明 · linzeyu 泽宇 三明 · linguilan 桂兰 三明
linshanfeng 山峰 南平 · linqiuju 秋菊 南平
`;

/**
 * Entries are parted by a spaced dot within a line and by the line break between lines. Trimming
 * first prevents empty entries at both ends.
 */
const shopkeepers = names
  .trim()
  .split(/ · |\n/)
  .map((line, index): Person => {
    // "linwei 伟 福州" gives the username linwei, the name 林伟 and the bio 福州店店长. Spaces part the
    // three fields, so none may contain one.
    const [username = '', name = '', city = ''] = line.split(' ');
    // Indexes 0, 4, 8 and so on have no remainder and are offline.
    return { username, name: `林${name}`, bio: `${city}店店长`, status: index % 4 ? 'online' : 'offline' };
  });

export const partners: Person[] = [
  ...shopkeepers,
  {
    username: 'alexandra.lin-montgomery',
    name: 'Alexandra Lin-Montgomery 林亚历山德拉',
    bio: 'Regional Director, Cross-border Retail and Hospitality Partnerships',
    status: 'online',
  },
  { username: 'linouyang.nanfeng', name: '林欧阳南风（宁德、霞浦与福鼎三店联合值班）', bio: '宁德店店长' },
];

export const partnerNames = partners.map(({ username }) => username);
