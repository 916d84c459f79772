/** Of the two tab bars: the same in every theme. */
export const barColors = {
  line: '#d8d8d8',
  background: '#ececec',
  focused: '#08c15c',
  others: '#121212',
};
