/**
 * Whether the project's own chat server has sent this page: it plays along with the stand-ins for what a browser lacks,
 * and no other does. It says so in the page's headers, which a script reads here.
 */
export const playsAlong = () => {
  const [page] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return !!page?.serverTiming?.some(({ name }) => name === 'plays-along');
};
