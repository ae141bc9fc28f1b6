/*
 * Renders the settings sections as navigation links and marks the one that is open. The parent
 * passes the active path; each section in the shared list becomes a link whose icon is looked up
 * by the section's id, and one more link follows them when the enterprise flag is set. Key presses
 * on the links bubble up to the nav element, which hands them to a single shared handler.
 */
import { Link } from 'react-router';
import { appRoutes, settingsSections } from '#routing/paths.ts';
import type { TextKey } from '#texts/keys.ts';
import { useTranslation } from '#texts/texts.ts';
import { BookOpenIcon, ChevronRightIcon, type IconComponent } from '#ui/icons/icons.ts';
import { handleListKeyNav } from '#ui/list/handleListKeyNav.ts';
import { sectionIcons } from './sectionIcons.ts';

interface SectionLinkProps {
  to: string;
  titleKey: TextKey;
  icon: IconComponent;
  /**
   * Ends up as aria-current on the link. The highlight hangs on that attribute through the
   * aria-[current] classes, so dropping it would remove the visible mark as well as the one for
   * screen readers.
   */
  current?: boolean;
}

function SectionLink({ to, titleKey, icon: Icon, current = false }: SectionLinkProps) {
  const { t } = useTranslation();
  return (
    <Link
      to={to}
      aria-current={current ? 'page' : undefined}
      className="group flex min-h-12 items-center gap-3 px-4 py-2.5 font-medium transition-colors hover:bg-surface aria-[current]:bg-surface lg:min-h-10 lg:rounded-md lg:px-3 lg:py-2 lg:text-muted lg:hover:text-ink lg:aria-[current]:text-ink"
    >
      <Icon
        size={16}
        aria-hidden
        className="shrink-0 text-muted group-aria-[current]:text-accent"
      />
      <span className="min-w-0 flex-1">{t(titleKey)}</span>
      <ChevronRightIcon size={14} aria-hidden className="shrink-0 text-faint" />
    </Link>
  );
}

interface SettingsNavProps {
  /**
   * Compared with === to the path of each section, so it has to be written exactly as in
   * settingsSections. When undefined, no section is marked.
   */
  activePath?: string;
  /** The organization has knowledge of its own to look after. */
  enterprise?: boolean;
}

/** The sections of the settings: a column beside one of them, a list of its own where there is no room. */
export function SettingsNav({ activePath, enterprise = false }: SettingsNavProps) {
  const { t } = useTranslation();
  return (
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- the keys come from its links
    <nav
      aria-label={t('settings.title')}
      onKeyDown={(event) => handleListKeyNav(event, 'a')}
      className="flex flex-col max-lg:divide-y max-lg:divide-line max-lg:overflow-hidden max-lg:rounded-lg max-lg:border max-lg:border-line max-lg:bg-panel lg:gap-0.5"
    >
      {settingsSections.map(({ id, path, titleKey }) => (
        <SectionLink
          key={id}
          to={path}
          titleKey={titleKey}
          icon={sectionIcons[id]}
          current={path === activePath}
        />
      ))}
      {enterprise && (
        <SectionLink
          to={appRoutes.enterpriseKnowledge}
          titleKey="enterprise.title"
          icon={BookOpenIcon}
        />
      )}
    </nav>
  );
}
