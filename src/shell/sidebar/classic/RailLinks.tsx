/*
 * Offers icon links in place of the lists while the sidebar is collapsed. The mode selects them:
 * `record` gets a link to the timeline, and any other mode gets the projects and the assistant.
 * They all go through `RailLink`, which gives each icon a name.
 */
import type { ReactNode } from 'react';
import { NavLink } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { FolderIcon, MessagesSquareIcon } from '#ui/icons/icons.ts';
import type { WorkspaceMode } from '../workspaceMode.ts';
import { navItems } from './navItems.ts';

interface RailLinkProps {
  to: string;
  /**
   * If set, the link is current for exactly its path and not for the paths below it.
   */
  end?: boolean;
  label: string;
  children: ReactNode;
}

const RailLink = ({ to, end, label, children }: RailLinkProps) => (
  <NavLink
    to={to}
    end={end}
    aria-label={label}
    data-tooltip={label}
    className="vl-row vl-row--rail"
  >
    {children}
  </NavLink>
);

/** Shows links in the collapsed sidebar, which has no room for the lists. */
export function RailLinks({ mode }: { mode: WorkspaceMode }) {
  const { t } = useTranslation();
  if (mode === 'record') {
    // The assertion holds as long as `navItems` has an entry with the key `timeline`. Without it,
    // the destructuring would throw.
    const { icon: TimelineGlyph } = navItems.find(({ key }) => key === 'timeline')!;
    return (
      <RailLink to={appRoutes.timeline} label={t('nav.timeline')}>
        <TimelineGlyph size={17} />
      </RailLink>
    );
  }
  return (
    <>
      <RailLink to={appRoutes.projects} label={t('ui2.shell.sidebar.projects')}>
        <FolderIcon size={17} strokeWidth={1.7} />
      </RailLink>
      <RailLink end to={appRoutes.chat} label={t('ui2.shell.sidebar.assistant')}>
        <MessagesSquareIcon size={17} strokeWidth={1.7} />
      </RailLink>
    </>
  );
}
