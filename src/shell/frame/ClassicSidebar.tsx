/*
 * Renders the classic sidebar: a row for each entry of navItems, a projects row after the chat
 * entry, and the growth and skins rows below a separator. TabRow adds the recording state to an
 * entry and passes it to Row, which joins the sidebar styling with a link that knows whether it is
 * active. The collapsed flag lives in ClassicSidebar, is handed down to the rows and the footer,
 * and is stored for the next start.
 */
import { Fragment, type ReactNode, useEffect, useState } from 'react';
import { storedText } from '#base/stored.ts';
import { AnnouncementsBell } from '#features/announcements/AnnouncementsBell.tsx';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { cn } from '#ui/base/cn.ts';
import { FolderIcon, GiftIcon } from '#ui/icons/icons.ts';
import { AppSidebar } from '../sidebar/classic/AppSidebar.tsx';
import { NavIcon } from '../sidebar/classic/NavIcon.tsx';
import { type NavItem, navItems } from '../sidebar/classic/navItems.ts';
import { SidebarItem, SidebarSeparator } from '../sidebar/classic/SidebarItem.tsx';
import { SkinsEntryRow } from '../sidebar/classic/SkinsEntryRow.tsx';
import { sidebarWidthKey, useSidebarWidth } from '../sidebar/classic/useSidebarWidth.ts';
import { ImpersonationBanner } from './ImpersonationBanner.tsx';
import { TabLink } from './TabLink.tsx';
import { UserMenu } from './UserMenu.tsx';

const storedCollapse = storedText('vorlane.sidebar_collapsed');

interface RowProps {
  to: string;
  end?: boolean;
  label: string;
  collapsed: boolean;
  secondary?: boolean;
  /** Tooltip of the collapsed row. The default is the label. */
  hint?: string;
  /** Accessible name. The default is the label. */
  name?: string;
  /**
   * A function, because only the link inside Row knows whether the route is active.
   */
  glyph: (active: boolean) => ReactNode;
}

function Row(props: RowProps) {
  // The defaults also replace an explicit undefined. TabRow relies on this: it passes undefined
  // when nothing is being recorded, and both hint and name become the label. A collapsed row
  // renders no label text, so name is what identifies the link.
  const { to, end, label, collapsed, secondary, hint = label, name = label } = props;
  return (
    <SidebarItem asChild collapsed={collapsed} secondary={secondary} label={hint}>
      <TabLink to={to} end={end} aria-label={name}>
        {({ isActive }) => (
          <>
            {props.glyph(isActive)}
            {!collapsed && label}
          </>
        )}
      </TabLink>
    </SidebarItem>
  );
}

function TabRow({ item, collapsed }: { item: NavItem; collapsed: boolean }) {
  const { t } = useTranslation();
  const isRunning = useRecorderStore(isRecording);
  const recording = item.key === 'record' && isRunning;
  const label = t(item.labelKey);
  return (
    <Row
      to={item.to}
      end={item.end}
      label={label}
      hint={recording ? t('nav.recordingTitle', { label }) : undefined}
      name={recording ? t('nav.recordingLabel', { label }) : undefined}
      collapsed={collapsed}
      glyph={(active) => (
        <NavIcon item={item.key} active={active} variant="sidebar" recording={recording}>
          <item.icon strokeWidth={1.7} />
        </NavIcon>
      )}
    />
  );
}

/** The sidebar of the classic frame. Phones don't show it. */
export function ClassicSidebar() {
  const { t } = useTranslation();
  // Only '1' means collapsed, so a missing or different value gives the expanded sidebar. The
  // storage is read once, on the first render.
  const [collapsed, setCollapsed] = useState(() => storedCollapse.read() === '1');
  const resize = useSidebarWidth(sidebarWidthKey);
  // Loads once after mounting, without subscribing to the store. An effect may return only a
  // cleanup function, so void discards the result of the call.
  useEffect(() => void usePersonalizationStore.getState().loadSuggestions(), []);
  const toggle = () => {
    // Writes the state that is about to apply: a collapsed sidebar stores '0' and expands.
    storedCollapse.write(collapsed ? '0' : '1');
    setCollapsed(!collapsed);
  };
  // The desktop app keeps the sidebar even in a narrow window, because ClassicFrame shows no
  // bottom tabs there. Elsewhere it disappears below the md width.
  return (
    <AppSidebar
      collapsed={collapsed}
      onToggle={toggle}
      resize={resize}
      className={cn(!isDesktopHost() && 'max-md:hidden')}
      notifications={<AnnouncementsBell compact />}
      footer={
        <>
          <ImpersonationBanner variant="inline" collapsed={collapsed} />
          <UserMenu collapsed={collapsed} />
        </>
      }
    >
      {navItems.map((item) => (
        <Fragment key={item.key}>
          <TabRow item={item} collapsed={collapsed} />
          {item.key === 'chat' && (
            <Row
              to={appRoutes.projects}
              label={t('projects.nav')}
              collapsed={collapsed}
              glyph={() => <FolderIcon strokeWidth={1.7} />}
            />
          )}
        </Fragment>
      ))}
      <SidebarSeparator />
      <Row
        secondary
        to={appRoutes.growth}
        label={t('ui2.exploration.title')}
        collapsed={collapsed}
        glyph={() => <GiftIcon strokeWidth={1.7} />}
      />
      <SkinsEntryRow collapsed={collapsed} />
    </AppSidebar>
  );
}
