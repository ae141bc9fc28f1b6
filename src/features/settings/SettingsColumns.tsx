import { type ReactNode, useEffect } from 'react';
import {
  isEnterpriseEdition,
  useAuthConfigStore,
} from '#features/account/session/authConfigStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes, settingsSections } from '#routing/paths.ts';
import { cn } from '#ui/base/cn.ts';
import { BookOpenIcon } from '#ui/icons/icons.ts';
import { handleListKeyNav } from '#ui/list/handleListKeyNav.ts';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { sectionIcons } from './sectionIcons.ts';
import { SectionItem } from './SectionItem.tsx';

/** Lists the sections of the settings: as a narrow column on wide screens, as a card on others. */
function SettingsNav({ activePath }: { activePath?: string }) {
  const { t } = useTranslation();
  const isEnterprise = useAuthConfigStore(({ config }) => isEnterpriseEdition(config));
  useEffect(() => void useAuthConfigStore.getState().load(), []);
  return (
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- the keys come from its links
    <nav
      aria-label={t('settings.title')}
      onKeyDown={(event) => handleListKeyNav(event, 'a')}
      className="flex flex-col max-lg:divide-y max-lg:divide-line max-lg:overflow-hidden max-lg:rounded-lg max-lg:border max-lg:border-line max-lg:bg-panel lg:gap-0.5"
    >
      {settingsSections.map(({ id, path, titleKey }) => (
        <SectionItem
          key={id}
          to={path}
          titleKey={titleKey}
          icon={sectionIcons[id]}
          current={path === activePath}
        />
      ))}
      {isEnterprise && (
        <SectionItem
          to={appRoutes.enterpriseKnowledge}
          titleKey="enterprise.title"
          icon={BookOpenIcon}
        />
      )}
    </nav>
  );
}

interface SettingsColumnsProps {
  activePath?: string;
  /** Whether this is the overview of the settings. On narrow screens, other pages hide the list of sections. */
  home?: boolean;
  children: ReactNode;
}

/** Shows the list of sections, with the content beside or below it. */
export function SettingsColumns({ home = false, activePath, children }: SettingsColumnsProps) {
  const { inWorkspace } = useFrameContext();
  return (
    <div
      data-home={home || undefined}
      className="grid gap-8 lg:grid-cols-[15.5rem_minmax(0,1fr)] lg:gap-10"
    >
      <div className={cn('lg:-ml-3', !home && (inWorkspace ? 'max-lg:hidden' : 'max-md:hidden'))}>
        <SettingsNav activePath={activePath} />
      </div>
      {children}
    </div>
  );
}
