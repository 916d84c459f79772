/** What the app and its libraries print could carry a user's data into the device's log. */
export function quietConsole() {
  const silent = () => {};
  Object.assign(console, {
    log: silent,
    time: silent,
    timeLog: silent,
    timeEnd: silent,
    warn: silent,
    count: silent,
    countReset: silent,
    error: silent,
    info: silent,
  });
}
