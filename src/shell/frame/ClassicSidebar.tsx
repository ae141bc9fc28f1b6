import { Fragment, useEffect, useState } from 'react';
import { useNavigate } from 'react-router';
import { useCurrentPath } from '#app/navigation.ts';
import { appRoutes } from '#app/paths.ts';
import { useAnnouncementStore } from '#personal/announcementStore.ts';
import { NotificationBell } from '#personal/NotificationBell.tsx';
import { usePersonalizationStore } from '#personal/personalizationStore.ts';
import { useRecorderStore } from '#recording/recorderStore.ts';
import { isDesktopHost } from '#shell/hosts/facts.ts';
import { storedText } from '#transport/storage/stored.ts';
import { cn } from '#ui/base/cn.ts';
import { useTranslation } from '#ui/i18n/texts.ts';
import { FolderIcon, GiftIcon } from '#ui/icons/icons.ts';
import { AppSidebar } from '../sidebar/AppSidebar.tsx';
import { NavIcon } from '../sidebar/NavIcon.tsx';
import { type NavItem, navItems } from '../sidebar/navItems.tsx';
import { SidebarItem, SidebarSeparator } from '../sidebar/SidebarItem.tsx';
import { SkinsEntryRow } from '../sidebar/SkinsEntryRow.tsx';
import { sidebarWidthKey, useSidebarWidth } from '../sidebar/useSidebarWidth.ts';
import { tabForPath } from './backTargets.ts';
import { ImpersonationBanner } from './ImpersonationBanner.tsx';
import { preloadTimelinePage } from './preloadTimelinePage.ts';
import { TabLink } from './TabLink.tsx';
import { UserMenu } from './UserMenu.tsx';

const storedCollapse = storedText('vorlane.sidebar_collapsed');

function Notifications() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const unread = useAnnouncementStore(({ unreadCount }) => unreadCount);
  const title = t('announcements.title');
  return (
    <NotificationBell
      compact
      label={unread > 0 ? `${title} · ${t('announcements.unread', { count: unread })}` : title}
      hasPending={unread > 0}
      remind={unread > 0}
      onClick={() => void navigate(appRoutes.announcements)}
    />
  );
}

function TabRow({ item, collapsed }: { item: NavItem; collapsed: boolean }) {
  const { t } = useTranslation();
  const path = useCurrentPath();
  const capturing = useRecorderStore(({ recording, starting }) => recording || starting);
  const recording = item.key === 'record' && capturing;
  const label = t(item.labelKey);
  const warm = item.key === 'timeline' ? preloadTimelinePage : undefined;
  return (
    <SidebarItem
      asChild
      collapsed={collapsed}
      label={recording ? t('nav.recordingTitle', { label }) : label}
    >
      <TabLink
        to={item.to}
        end={item.end}
        aria-label={recording ? t('nav.recordingLabel', { label }) : label}
        onPointerEnter={warm}
        onFocus={warm}
        onPointerDown={warm}
      >
        <NavIcon
          item={item.key}
          active={tabForPath(path) === item.to}
          variant="sidebar"
          recording={recording}
        >
          <item.icon strokeWidth={1.7} />
        </NavIcon>
        {!collapsed && label}
      </TabLink>
    </SidebarItem>
  );
}

/** The sidebar of the mobile shell and the mini program, on screens that have room for it. */
export function ClassicSidebar() {
  const { t } = useTranslation();
  const [collapsed, setCollapsed] = useState(() => storedCollapse.read() === '1');
  const resize = useSidebarWidth(sidebarWidthKey);
  useEffect(() => void usePersonalizationStore.getState().loadSuggestions(), []);
  const toggle = () => {
    storedCollapse.write(collapsed ? '0' : '1');
    setCollapsed(!collapsed);
  };
  return (
    <AppSidebar
      collapsed={collapsed}
      onToggle={toggle}
      resize={resize}
      className={cn(!isDesktopHost() && 'max-md:hidden')}
      notifications={<Notifications />}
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
            <SidebarItem asChild collapsed={collapsed} label={t('projects.nav')}>
              <TabLink to={appRoutes.projects} aria-label={t('projects.nav')}>
                <FolderIcon strokeWidth={1.7} aria-hidden />
                {!collapsed && t('projects.nav')}
              </TabLink>
            </SidebarItem>
          )}
        </Fragment>
      ))}
      <SidebarSeparator />
      <SidebarItem asChild secondary collapsed={collapsed} label={t('ui2.exploration.title')}>
        <TabLink to={appRoutes.growth} aria-label={t('ui2.exploration.title')}>
          <GiftIcon strokeWidth={1.7} aria-hidden />
          {!collapsed && t('ui2.exploration.title')}
        </TabLink>
      </SidebarItem>
      <SkinsEntryRow collapsed={collapsed} />
    </AppSidebar>
  );
}
