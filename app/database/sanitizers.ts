/** What every JSON field passes its values through: they are kept as they are. */
export const sanitizer = <T>(value: T): T => value;
