import { LayoutGroup, motion } from 'motion/react';
import { tabIndicatorSpring } from '#ui/base/tabIndicator.ts';
import { Tabs } from '#ui/base/Tabs.tsx';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';

/** Scrolls to the active tab, because not all tabs fit on a narrow screen. */
const reveal = (tab: HTMLElement | null) =>
  void tab?.scrollIntoView({ block: 'nearest', inline: 'center' });

interface ProfileTabStripProps {
  label: string;
  tabs: readonly { value: string; label: string }[];
  active: string;
  /** Id of the line below the active tab. */
  indicatorId: string;
}

/** Shows the tabs of the profile, with a line that moves to the active tab. */
export function ProfileTabStrip({ label, tabs, active, indicatorId }: ProfileTabStripProps) {
  const reducedMotion = useReducedMotion();
  return (
    <LayoutGroup id={indicatorId}>
      <Tabs.List aria-label={label} className="relative gap-3 shadow-none sm:gap-4">
        {tabs.map((tab) => (
          <Tabs.Trigger
            key={tab.value}
            ref={tab.value === active ? reveal : undefined}
            value={tab.value}
            className="relative justify-center data-[state=active]:border-transparent pointer-coarse:h-11 pointer-coarse:min-w-11"
          >
            {tab.label}
            {tab.value === active && (
              <motion.span
                layoutId={indicatorId}
                transition={reducedMotion ? { duration: 0 } : tabIndicatorSpring}
                className="absolute inset-x-1 bottom-0 h-0.5 rounded-full bg-accent"
              />
            )}
          </Tabs.Trigger>
        ))}
      </Tabs.List>
    </LayoutGroup>
  );
}
