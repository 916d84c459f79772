/** Runs a job when no other page of the app is at a job of that name. Phones have one page. */
export type RunInOnePage = <T>(name: string, job: () => Promise<T>) => Promise<T>;
