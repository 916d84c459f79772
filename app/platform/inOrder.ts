/** Makes a function that runs jobs one after the other, in the order they are handed in. */
export function inOrder() {
  let last: Promise<unknown> = Promise.resolve();
  return <T>(job: () => Promise<T>): Promise<T> => {
    const result = last.then(job);
    last = result.catch(() => {});
    return result;
  };
}
