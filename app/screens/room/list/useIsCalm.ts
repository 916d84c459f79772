import { useEffect, useState } from 'react';

/** Whether a value has stayed the same for a while. */
export function useIsCalm(value: unknown, after: number): boolean {
  const [settled, setSettled] = useState<unknown>();
  useEffect(() => {
    const timer = setTimeout(() => setSettled(() => value), after);
    return () => clearTimeout(timer);
  }, [value, after]);
  return settled === value;
}
