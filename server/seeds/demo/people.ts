import type { Person } from '../accounts';

/** Colleagues at a small maker of lamps; nobody signs in as one of them. */
export const people: Person[] = [
  { username: 'fanghai', name: '方海', bio: '创始人', status: 'busy', statusText: '在工厂，晚点回' },
  { username: 'hejing', name: '何静', bio: '运营负责人', status: 'online' },
  { username: 'luoyi', name: '罗毅', bio: '硬件工程师', status: 'online', statusText: '调灯中' },
  { username: 'xumeng', name: '许萌', bio: 'App 开发', status: 'online' },
  { username: 'gaoyuan', name: '高远', bio: '后端开发', status: 'away' },
  { username: 'tangwei', name: '唐薇', bio: '市场', status: 'online' },
  { username: 'pengfei', name: '彭飞', bio: '仓储物流', status: 'online' },
  { username: 'dingkai', name: '丁凯', bio: '仓储物流' },
  { username: 'songyu', name: '宋雨', bio: '杭州店店长', status: 'online', statusText: '营业中 10:00–21:30' },
  { username: 'duanlei', name: '段磊', bio: '供应链', status: 'busy', statusText: '开会' },
  { username: 'qiuyue', name: '邱月', bio: '财务', status: 'online' },
  { username: 'jiangnan', name: '江楠', bio: '人事', status: 'away' },
  { username: 'weichen', name: '魏晨', bio: '客服', status: 'online' },
  { username: 'yezi', name: '叶子', bio: '客服实习生', status: 'online', statusText: '周三周五在公司' },
  { username: 'caoxin', name: '曹欣', bio: '内容编辑' },
  { username: 'bailu', name: '白鹭', bio: '摄影', status: 'away', statusText: '外拍' },
  { username: 'muhan', name: '穆寒', bio: '质检', status: 'online' },
  { username: 'ouyang.mingyue', name: '欧阳明月', bio: '海外市场', statusText: '出差，有时差' },
  { username: 'zhangyutong', name: '张雨桐', bio: '新媒体', status: 'online' },
  { username: 'alex.chen', name: 'Alex Chen 陈亦然', bio: 'Industrial designer', status: 'online' },
];
