/** Out of reach for the Tab key, too. The browser keeps the places of its lists. */
export const coveredStyle = { display: 'none' } as const;
