const INVITE_LIFE = 3_600_000;

/** Whether an invitation still waits for its user to log in. Whoever comes later may be somebody else. */
export const isInviteAwaited = (openedAt = 0) => Date.now() - openedAt < INVITE_LIFE;
