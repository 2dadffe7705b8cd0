import { useEffect, useState } from 'react';

/** Counts down to 0, a second at a time, from when the page opens until it goes. */
export function useCountdown(from: number) {
  const [count, setCount] = useState(from);
  useEffect(() => {
    if (count === 0) return;
    const timer = setTimeout(() => setCount(count - 1), 1000);
    return () => clearTimeout(timer);
  }, [count]);
  return count;
}
