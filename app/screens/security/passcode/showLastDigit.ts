/** For the last dot to be seen before the digits go. */
export const showLastDigit = () => new Promise<void>((resolve) => setTimeout(resolve, 200));
