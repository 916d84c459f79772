export const NO_ACCESS = '您无权访问该私人项目组';

/** Whether the server keeps a room closed to the user. */
export const isClosed = (error: unknown) =>
  (error as { data?: { error?: unknown } } | undefined)?.data?.error === 'not-allowed';
