/** Whether this page of a browser is the window in which other apps hand something over. */
export const isShareWindow = () =>
  window.location.pathname === '/share' && window.location.search.startsWith('?items=');
