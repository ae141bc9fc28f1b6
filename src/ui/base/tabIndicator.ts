/** How an indicator moves from one tab to the next. */
export const tabIndicatorSpring = { type: 'spring', stiffness: 420, damping: 36 } as const;
