/**
 * Makes a name from one surname and two given characters, wrapping round each list, so an index
 * always gives the same name.
 */
const surnames = '王李张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗梁宋郑谢韩唐冯于董萧程曹袁邓许傅沈曾彭吕';
const given = '伟芳娜敏静丽强磊洋艳勇军杰娟涛明超秀霞平刚桂英华玉兰红梅鑫波斌宇浩凯健俊帆雪琳晨阳佳欣悦彤瑶';

export const turn = <T>(list: ArrayLike<T>, index: number) => list[index % list.length] as T;

/** Names for any number of people. */
export const madeUpName = (index: number) =>
  turn(surnames, index) + turn(given, index * 7) + turn(given, Math.floor(index / 40) * 3 + 1);
