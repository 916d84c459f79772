/*
 * Checks the sentence about the recipients: the names, the count and the word for their kind.
 */
import { describeRecipients } from './describeRecipients';

const people = (count: number) =>
  Array.from({ length: count }, (_, place) => ({ rid: `${place}`, name: `P${place}`, t: 'd' as const }));

it('names whom it goes to, up to a point, and counts them all', () => {
  expect(describeRecipients(people(3))).toBe('正在向：P0,P1,P2  等3个人群发消息');
  expect(describeRecipients([{ rid: 'b', name: 'B', t: 'teams' }])).toBe('正在向：B  等1个群群发消息');
  // With 250 people the last name is P199, the two hundredth, while the count still covers all.
  expect(describeRecipients(people(250))).toMatch(/,P199 {2}等250个人群发消息$/);
});
