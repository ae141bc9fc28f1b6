import type { Variants } from 'motion/react';

/** How the rows of a list enter: one after the other, each rising into its place. */
export const listMotionVariants = {
  container: { hidden: {}, visible: { transition: { staggerChildren: 0.07 } } },
  item: {
    hidden: { opacity: 0, y: 16 },
    visible: { opacity: 1, y: 0, transition: { duration: 0.3 } },
  },
} satisfies Record<string, Variants>;
