/**
 * Runs a job when no other page of the app is at a job of that name; on phones the share window is such a page. A job that
 * may take long says now and then that it goes on: timers stand still in a window that the user has left.
 */
export type RunInOnePage = <T>(name: string, job: (goesOn: () => void) => Promise<T>) => Promise<T>;

/** Tells that this page is the app itself. What its last run was at when it ended keeps nobody waiting then. */
export type BeginApp = () => void;
