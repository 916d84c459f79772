import { call, delay, put, race, select, take } from 'typed-redux-saga';

import type { Subscription } from '@/client/ChatClient';
import { readInquiry } from '@/client/operations/shapes';
import { logError } from '@/lib/log';
import { pause } from '@/lib/pause';
import { Unanswered } from '@/platform/failure';
import { store } from '@/store';
import {
  inquiryFailure,
  inquiryQueueAdd,
  inquiryQueueRemove,
  inquiryQueueUpdate,
  inquiryRequest,
  inquirySetEnabled,
  inquirySuccess,
} from '@/store/actions/inquiry';
import { INQUIRY } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';
import { getInquiryQueueSelector, isOmnichannelStatusAvailable } from '@/store/selectors';
import type { Inquiry, User } from '@/store/types';

import { isCurrent, type ServerContext } from '../context';

const STREAM = 'stream-livechat-inquiry-queue-observer';
const AGAIN_AFTER = 10_000;
/** For a load. Each that takes longer gives the next one twice the time: the line may be slow, or the answer lost. */
const LIMIT = 10_000;
/** For the agent's departments, before the list is loaded without them. */
const ASKING = 5000;
/** After which their answer won't come any more. */
const ASKING_LIMIT = 30_000;
/** For the server to begin telling of changes. */
const HEARING = 2000;

type QueueMessage = { fields?: { args?: [(Inquiry & { type?: string })?] } };

const isWaiting = ({ status }: Inquiry) => status === 'queued';

function showChange(inquiry: Inquiry) {
  if (!isWaiting(inquiry)) return store.dispatch(inquiryQueueRemove(inquiry._id));
  const isKnown = getInquiryQueueSelector(store.getState()).some(({ _id }) => _id === inquiry._id);
  store.dispatch(isKnown ? inquiryQueueUpdate(inquiry) : inquiryQueueAdd(inquiry));
}

/** Has the server tell of every change of the queue, until stopped. */
function subscribeInquiryQueue(context: ServerContext) {
  const { client } = context;
  const places = new Map<string, Promise<Subscription>>();
  /** Newer than an answer that was asked for before. */
  const heard = new Map<string, Inquiry>();
  /** Whether the server was told what to tell of. It may have taken longer than the load that asked for it. */
  let isFollowed = false;
  let isStopped = false;

  const listeners = [
    client.onStreamData(STREAM, (message) => {
      const { type = '', ...told } = (message as QueueMessage).fields?.args?.[0] ?? {};
      const inquiry = readInquiry(told);
      // What is new is told a second time, once it waits.
      if (!isCurrent(context) || !inquiry || String(type).includes('added')) return;
      // What is gone still says of itself that it waits.
      if (type.includes('removed')) inquiry.status = 'removed';
      heard.set(inquiry._id, inquiry);
      showChange(inquiry);
    }),
    // Nobody told of the changes while the connection was down. It renews the subscriptions by itself.
    client.onStreamData('login', () => isCurrent(context) && store.dispatch(inquiryRequest())),
  ];

  const leave = (place: string) => {
    const subscription = places.get(place);
    places.delete(place);
    subscription?.then((given) => given.unsubscribe()).catch(logError);
  };

  return {
    heard,
    isFollowed: () => isFollowed,

    /** Each agent hears of the own departments, and of visitors without one. */
    async follow({ id = '', roles = [] }: Partial<User>) {
      const answer = await client.getAgentDepartments(id, ASKING_LIMIT).catch(logError);
      if (!answer) isFollowed = false;
      if (!answer || isStopped) return;
      const { departments } = answer;
      const wanted = departments.map(({ departmentId }) => `department/${departmentId}`);
      if (!wanted.length || roles.includes('livechat-manager')) wanted.unshift('public');
      for (const place of places.keys()) if (!wanted.includes(place)) leave(place);
      for (const place of wanted) if (!places.has(place)) places.set(place, client.subscribe(STREAM, place));
      const areHeard = Promise.all(wanted.map((place) => places.get(place))).then(() => true, logError);
      // One that the server refuses for now must not keep the list away. What happens until then is loaded after it.
      const isInTime = await Promise.race([areHeard, pause(HEARING)]);
      isFollowed = true;
      if (isInTime) return;
      const reload = () => !isStopped && isCurrent(context) && store.dispatch(inquiryRequest());
      areHeard.then((isHeard) => isHeard && reload(), logError);
    },

    stop() {
      isStopped = true;
      listeners.forEach((listener) => listener.stop());
      [...places.keys()].forEach(leave);
    },
  };
}

type Queue = ReturnType<typeof subscribeInquiryQueue>;

/** Answers whether it worked, and the server tells of changes since. */
function* load({ client }: ServerContext, queue: Queue) {
  try {
    const routing = yield* call(client.getRoutingConfig);
    const user = yield* select(({ login }: RootState) => login.user);
    const isEnabled = routing?.showQueue === true && isOmnichannelStatusAvailable(user);
    let isFollowed = true;
    if (isEnabled) {
      // Visitors must not wait unseen where the departments can't be read.
      yield* race([call(queue.follow, user), delay(ASKING)]);
      isFollowed = queue.isFollowed();
      queue.heard.clear();
      const { inquiries } = yield* call(client.getInquiriesQueued);
      const told = new Map(inquiries.map((inquiry) => [inquiry._id, inquiry]));
      for (const [id, inquiry] of queue.heard) told.set(id, inquiry);
      yield* put(inquirySuccess([...told.values()].filter(isWaiting)));
    }
    yield* put(inquirySetEnabled(isEnabled));
    return isFollowed;
  } catch (error) {
    logError(error);
    yield* put(inquiryFailure(error));
    return false;
  }
}

/** Loads the queue, and again with each request, of which the newest counts. Goes on until it is called off. */
export function* followQueue(context: ServerContext) {
  const queue = subscribeInquiryQueue(context);
  let limit = LIMIT;
  try {
    while (true) {
      const { isLoaded, isNewer, isLate } = yield* race({
        isLoaded: call(load, context, queue),
        isNewer: take(INQUIRY.REQUEST),
        isLate: delay(limit),
      });
      if (isNewer) continue;
      limit = isLate ? 2 * limit : LIMIT;
      if (isLate) {
        yield* put(inquiryFailure(new Unanswered('The queue did not come in time')));
        continue;
      }
      // Visitors must not wait unseen until the agent happens to look.
      yield* race({ asked: take(INQUIRY.REQUEST), ...(!isLoaded && { again: delay(AGAIN_AFTER) }) });
    }
  } finally {
    queue.stop();
  }
}
