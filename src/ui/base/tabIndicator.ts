/** The animation that moves the indicator from one tab to another. */
export const tabIndicatorSpring = { type: 'spring', stiffness: 420, damping: 36 } as const;
