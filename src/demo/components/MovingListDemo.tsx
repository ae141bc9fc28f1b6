/*
 * Draws a row of tab buttons and, below it, a list that plays its entrance again whenever another
 * tab is chosen. One state value drives both: it decides which button holds the indicator and it
 * is the key of the list.
 */
import { motion, MotionConfig } from 'motion/react';
import { useState } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { tabIndicatorSpring } from '#ui/base/tabIndicator.ts';
import { useTranslation } from '#i18n/texts.ts';
import { listMotionVariants } from '#ui/motion/listMotion.ts';

/**
 * These text keys supply the tabs and also the list rows, so the same three rows appear whichever
 * tab is chosen.
 */
const tabs = ['common.all', 'common.saved', 'common.done'] as const;

/** Shows tabs with a moving indicator, above a list whose rows appear one after the other. */
export function MovingListDemo() {
  const { t } = useTranslation();
  const [chosen, choose] = useState<(typeof tabs)[number]>('common.all');
  // Only the chosen button renders the indicator; the shared layoutId lets Motion slide it from
  // the old button to the new one. A changed key makes React mount a new list, which starts at
  // hidden and animates to visible. Without the key, the list would stay visible and not replay.
  // Clicking the chosen tab again changes nothing. The reducedMotion value user follows the system
  // setting.
  return (
    <MotionConfig reducedMotion="user">
      <div className="grid w-80 max-w-full gap-3">
        <div className="flex flex-wrap gap-1">
          {tabs.map((tab) => (
            <Button
              key={tab}
              variant="ghost"
              aria-pressed={tab === chosen}
              className="aria-pressed:text-ink"
              onClick={() => choose(tab)}
            >
              {t(tab)}
              {tab === chosen && (
                <motion.span
                  layoutId="demo-tab-indicator"
                  transition={tabIndicatorSpring}
                  className="absolute inset-x-4 bottom-0 h-0.5 rounded-full bg-accent"
                />
              )}
            </Button>
          ))}
        </div>
        <motion.ul
          key={chosen}
          variants={listMotionVariants.container}
          initial="hidden"
          animate="visible"
          className="grid gap-2"
        >
          {tabs.map((row) => (
            <motion.li key={row} variants={listMotionVariants.item} className="vl-card px-4 py-2.5">
              {t(row)}
            </motion.li>
          ))}
        </motion.ul>
      </div>
    </MotionConfig>
  );
}
