/*
 * Declares the routes of the assistant: three chat paths that show one page component, two
 * settings paths built from one shared object, and a callback path for connectors. Page code sits
 * behind dynamic imports, so loading this list doesn't load the pages.
 */
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

/**
 * Created once, because React remounts when the component type changes, and a separate lazy
 * component per route would be a different type.
 */
const ChatThreadPage = lazyPage('profile-chat', () => import('./chat/ChatThreadPage.tsx'));

/**
 * `satisfies` checks the fields but keeps `title` and `component` required; a `Partial<Page>`
 * annotation would make them optional in the spreads below.
 */
const settings = {
  title: 'assistant.settings.title',
  component: lazyPage('assistant-settings', () => import('./settings/AssistantSettingsPage.tsx')),
  frame: 'app',
  parent: appRoutes.chat,
} satisfies Partial<Page>;

export const assistantPages: Page[] = [
  {
    path: appRoutes.chat,
    title: 'nav.chat',
    component: ChatThreadPage,
    frame: 'app',
    without: ['header', 'assistant'],
    key: appRoutes.chat,
  },
  {
    path: appRoutes.chatThread(':threadId'),
    title: 'nav.chat',
    component: ChatThreadPage,
    frame: 'app',
    parent: appRoutes.chat,
    without: ['header', 'assistant'],
    key: appRoutes.chat,
  },
  {
    path: appRoutes.projectThread(':projectId', ':threadId?'),
    title: 'projects.title',
    component: ChatThreadPage,
    frame: 'app',
    parent: appRoutes.project(':projectId', 'chat'),
    without: ['assistant'],
    key: appRoutes.projectThreads(':projectId'),
  },
  { ...settings, path: appRoutes.assistantSettings, keywords: ['agent', 'skills', 'memory'] },
  { ...settings, path: appRoutes.assistantSettingsSection(':section') },
  {
    path: '/connectors/:provider/callback',
    title: 'assistant.settings.title',
    component: lazyPage(
      'connector-callback',
      () => import('./settings/connectors/ConnectorCallbackPage.tsx'),
    ),
    signedIn: true,
  },
];
