/*
 * Lays out the list of settings sections beside the content of the selected one. The caller owns
 * the selection: it passes the section's id, and its content as children. An entry is a router
 * link or a button, depending on whether the caller passed a change callback, and both kinds share
 * the same look and inner markup.
 */
import { motion } from 'motion/react';
import { type ReactNode, useId } from 'react';
import { Link } from 'react-router';
import { settingsSections } from '#routing/paths.ts';
import { GlassSurface } from '#ui/glass/GlassSurface.tsx';
import { useTranslation } from '#texts/texts.ts';
import { ChevronRightIcon } from '#ui/icons/icons.ts';
import { sectionIcons, type SettingsSectionId } from './sectionIcons.ts';

interface SettingsPanelProps {
  section: SettingsSectionId;
  /** Without it the sections are links to their pages. */
  onSectionChange?: (section: SettingsSectionId) => void;
  /**
   * Rendered inside the same nav element, after the sections.
   */
  extraNavigation?: ReactNode;
  glassNav?: boolean;
  children: ReactNode;
}

/** The settings in a panel of their own, with the list of sections on glass. */
export function SettingsPanel({
  section,
  onSectionChange,
  extraNavigation,
  glassNav = false,
  children,
}: SettingsPanelProps) {
  const { t } = useTranslation();
  // Serves twice: it ties the section element to its heading, and it makes the layoutId of the
  // mark unique, so that two panels on one page do not animate a mark from one to the other.
  const id = useId();
  // The assertion relies on every SettingsSectionId having an entry in settingsSections; without
  // one, the destructuring throws.
  const { titleKey } = settingsSections.find((each) => each.id === section)!;

  const items = settingsSections.map((each) => {
    const current = each.id === section;
    const Icon = sectionIcons[each.id];
    const look = {
      'aria-current': current ? ('page' as const) : undefined,
      className:
        'relative flex min-h-10 w-full items-center gap-3 rounded-md px-3 py-2 text-left font-medium text-muted transition-colors hover:text-ink aria-[current]:text-ink',
    };
    // Only the current entry renders the mark. As the layoutId stays the same, Motion slides the
    // mark from the old entry to the new one. The icon and texts are relative so that they are
    // painted above the absolutely positioned mark.
    const content = (
      <>
        {current && (
          <motion.span
            aria-hidden
            layoutId={`${id}-mark`}
            transition={{ duration: 0.24, ease: [0.2, 0.7, 0.2, 1] }}
            className="absolute inset-0 rounded-md bg-ink/6"
          />
        )}
        <Icon size={16} aria-hidden className="relative shrink-0" />
        <span className="relative min-w-0 flex-1">{t(each.titleKey)}</span>
        <ChevronRightIcon size={16} aria-hidden className="relative shrink-0 text-faint" />
      </>
    );
    if (!onSectionChange) {
      return (
        <Link key={each.id} to={each.path} {...look}>
          {content}
        </Link>
      );
    }
    // A click only reports the id. The mark moves once the caller passes the new section back. The
    // explicit type keeps the button from submitting a surrounding form.
    return (
      <button key={each.id} type="button" {...look} onClick={() => onSectionChange(each.id)}>
        {content}
      </button>
    );
  });

  return (
    <div className="grid gap-6 lg:grid-cols-[17rem_minmax(0,1fr)]">
      <GlassSurface
        as="nav"
        material={glassNav ? 'clear' : 'regular'}
        aria-label={t('settings.title')}
        className="self-start rounded-lg p-1.5"
      >
        {items}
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
