import type { Variants } from 'motion/react';

/** The animation with which the rows of a list appear, one after the other. */
export const listMotionVariants = {
  container: { hidden: {}, visible: { transition: { staggerChildren: 0.07 } } },
  item: {
    hidden: { opacity: 0, y: 16 },
    visible: { opacity: 1, y: 0, transition: { duration: 0.3 } },
  },
} satisfies Record<string, Variants>;
