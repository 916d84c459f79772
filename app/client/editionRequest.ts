import { Failure } from '@/platform/failure';
import { Refusal } from '@/platform/refusal';

import { fetchPrivately } from './rest';
import { findDemand } from './secondFactor';
import type { EditionRequest } from './types';

const TIME_LIMIT = 5000;
/** What can't be done twice is waited for longer, as a login by password is. */
const FINAL_LIMIT = 20_000;
const REQUEST_FAILED = '网络异常';

const REFUSALS: Record<number, string> = { 401: '未登录', 403: '访问被拒绝', 404: '无此url' };

const parse = (text: string) => {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
};

/** The operator's extensions of the chat server. Failures carry texts for the user, in `msg` or as an error. */
export async function requestEdition<Reply>(
  server: string,
  { path, method = 'GET', body, auth, isFinal, limit = isFinal ? FINAL_LIMIT : TIME_LIMIT }: EditionRequest,
  headers?: Record<string, string>,
): Promise<Reply> {
  const address = `${server}/api/v1/${path}`;
  /** For what the server itself has not answered: it may have done what can't be done twice. */
  const unanswered = (text: string) => (isFinal ? new Failure('Answer_missing', path) : new Error(text));
  const controller = new AbortController();
  const timer = setTimeout(() => controller.abort(), limit);
  let status: number;
  let text: string;
  try {
    const response = await fetchPrivately(address, {
      method,
      headers: {
        ...headers,
        Accept: 'application/json',
        ...(body && { 'Content-Type': 'application/json' }),
        ...(auth && { 'X-Auth-Token': auth.token, 'X-User-Id': auth.uid }),
      },
      body: body && JSON.stringify(body),
      signal: controller.signal,
    });
    status = response.status;
    text = await response.text();
  } catch {
    throw unanswered(controller.signal.aborted ? '请求超时' : REQUEST_FAILED);
  } finally {
    clearTimeout(timer);
  }

  const reply = parse(text);
  if (status === 400) {
    const refusal = new Refusal(reply);
    // What asks for a second factor says which.
    throw findDemand(refusal) ? refusal : new Refusal({ code: status, msg: reply?.error ?? REQUEST_FAILED });
  }
  if (REFUSALS[status]) throw new Refusal({ code: status, msg: REFUSALS[status] });
  // A page, or a word of what stands before the server, says nothing of the server.
  if (reply === undefined || status > 500) {
    throw unanswered(status === 200 ? '返回数据格式错误' : `${REQUEST_FAILED}${address}`);
  }
  if (status !== 200) throw new Error(`${REQUEST_FAILED}${address}`);
  return reply as Reply;
}
