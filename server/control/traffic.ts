import { setTimeout as wait } from 'node:timers/promises';

/** "GET settings.public", "GET /api/info", "method login" or "sub stream-room-messages". */
export type CallName = string;

export interface Rule {
  call: CallName;
  status?: number;
  body?: unknown;
  delay?: number;
  /** How many calls the rule holds for. */
  times: number;
}

/** What a rule answers in place of the server. */
export interface Substitute {
  status: number;
  body: unknown;
}

export interface LoggedCall {
  at: number;
  via: 'rest' | 'ddp' | 'http';
  call: CallName;
  params: unknown;
  headers: unknown;
  /** Username of the caller. */
  user: string | null;
}

/**
 * What tests see of the traffic and how they disturb it. Without the test controls nothing is recorded and
 * no rule is ever set.
 */
export class Traffic {
  log: LoggedCall[] = [];
  rules: Rule[] = [];
  /** "silent": sockets stay open and get no answer; "down": every call and socket is refused. */
  state: 'normal' | 'silent' | 'down' = 'normal';
  private delays = new AbortController();

  constructor(private recording: boolean) {}

  record(call: Omit<LoggedCall, 'at'>) {
    if (this.recording) this.log.push({ at: Date.now(), ...call });
  }

  /** Applies the first rule for this call: waits its delay, then hands over its answer, if it has one. */
  async disturb(call: CallName): Promise<Substitute | undefined> {
    const rule = this.rules.find((candidate) => candidate.call === call);
    if (!rule) return undefined;
    rule.times -= 1;
    if (rule.times <= 0) this.rules = this.rules.filter((other) => other !== rule);
    if (rule.delay) {
      const { signal } = this.delays;
      await wait(rule.delay, undefined, { ref: false, signal }).catch(() => {});
    }
    if (rule.status === undefined && rule.body === undefined) return undefined;
    return { status: rule.status ?? 200, body: rule.body ?? {} };
  }

  /** Also lets go of the answers that wait: a test can hold one until what should come first has come. */
  endRules() {
    this.rules = [];
    this.delays.abort();
    this.delays = new AbortController();
  }

  reset() {
    this.log = [];
    this.rules = [];
    this.state = 'normal';
  }
}
