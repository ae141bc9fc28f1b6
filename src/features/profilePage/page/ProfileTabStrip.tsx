import { LayoutGroup, motion } from 'motion/react';
import { useTranslation } from '#texts/texts.ts';
import { tabIndicatorSpring } from '#ui/base/tabIndicator.ts';
import { Tabs } from '#ui/base/Tabs.tsx';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import { type ProfileTab, profileTabs } from './useProfileTab.ts';

/** Where there is no room for all tabs, the row scrolls. */
const reveal = (tab: HTMLElement | null) =>
  void tab?.scrollIntoView({ block: 'nearest', inline: 'center' });

/** The tabs of the profile, with a line that moves to the chosen one. */
export function ProfileTabStrip({ active }: { active: ProfileTab }) {
  const { t } = useTranslation();
  const reducedMotion = useReducedMotion();
  return (
    <LayoutGroup id="profile-tabs">
      <Tabs.List aria-label={t('profile.title')} className="relative gap-3 shadow-none sm:gap-4">
        {profileTabs.map((tab) => (
          <Tabs.Trigger
            key={tab}
            ref={tab === active ? reveal : undefined}
            value={tab}
            className="relative data-[state=active]:border-transparent pointer-coarse:h-11"
          >
            {t(tab === 'facts' ? 'profile.moreProfile' : `profile.tabs.${tab}`)}
            {tab === active && (
              <motion.span
                layoutId="profile-tab-indicator"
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
