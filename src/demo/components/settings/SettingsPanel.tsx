/*
 * Lists the settings sections in a navigation and shows the caller's content under the heading of
 * the current one. The panel keeps no choice of its own: the section comes in as a prop, and a
 * choice goes out through onSectionChange. The caller must therefore change the children to match
 * the section.
 */
import { motion } from 'motion/react';
import { type ReactNode, useId } from 'react';
import { sectionIcons, type SettingsSectionId } from '#features/settings/sectionIcons.ts';
import { SectionItem } from '#features/settings/SectionItem.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { settingsSections } from '#routing/paths.ts';
import { GlassSurface } from '#ui/glass/GlassSurface.tsx';

interface SettingsPanelProps {
  section: SettingsSectionId;
  /** Called when the user chooses a section. If undefined, the sections are links to their pages. */
  onSectionChange?: (section: SettingsSectionId) => void;
  extraNavigation?: ReactNode;
  glassNav?: boolean;
  children: ReactNode;
}

/** Shows one section of the settings beside a list of all sections. */
export function SettingsPanel({
  section,
  onSectionChange,
  extraNavigation,
  glassNav = false,
  children,
}: SettingsPanelProps) {
  const { t } = useTranslation();
  // Serves as the id of the heading that labels the section and as a prefix of the mark's
  // layoutId. Two panels on one page thus don't share a mark.
  const id = useId();
  // The assertion rests on settingsSections having an entry for the given id; without one, the
  // destructuring would throw.
  const { titleKey } = settingsSections.find((each) => each.id === section)!;

  // Motion animates between elements with the same layoutId, so the mark can glide from one item
  // to the next instead of jumping. It is decoration and hidden from assistive technology.
  const mark = (
    <motion.span
      aria-hidden
      layoutId={`${id}-mark`}
      transition={{ duration: 0.24, ease: [0.2, 0.7, 0.2, 1] }}
      className="absolute inset-0 rounded-md bg-ink/6"
    />
  );

  return (
    <div className="grid gap-6 lg:grid-cols-[17rem_minmax(0,1fr)]">
      <GlassSurface
        as="nav"
        material={glassNav ? 'clear' : 'regular'}
        aria-label={t('settings.title')}
        className="flex flex-col self-start rounded-lg p-1.5"
      >
        {settingsSections.map((each) => (
          <SectionItem
            key={each.id}
            to={each.path}
            titleKey={each.titleKey}
            icon={sectionIcons[each.id]}
            current={each.id === section}
            mark={mark}
            onChoose={onSectionChange && (() => onSectionChange(each.id))}
          />
        ))}
        {extraNavigation}
      </GlassSurface>
      <section aria-labelledby={id} className="min-w-0">
        <h2 id={id} className="mb-4 text-lg font-semibold">
          {t(titleKey)}
        </h2>
        {children}
      </section>
    </div>
  );
}
