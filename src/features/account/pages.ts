/*
 * Maps the account routes to pages whose code is loaded on demand. Sign-in and invite links share
 * one component, and the callback and CLI pages have their own.
 */
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';
import { prefetchAuthConfig } from './requestAuthConfig.ts';

/**
 * Starts the config request before the import, so that both run at the same time and the page can
 * take the answer once it has loaded.
 */
const LoginPage = lazyPage('login', () => {
  prefetchAuthConfig();
  return import('./signin/LoginPage.tsx');
});

export const accountPages: Page[] = [
  { path: appRoutes.login, title: 'login.signIn', component: LoginPage },
  { path: appRoutes.invite, title: 'login.signIn', component: LoginPage },
  {
    path: appRoutes.miniProgramAuthCallback,
    title: 'login.signIn',
    component: lazyPage(
      'miniprogram-callback',
      () => import('./signin/MiniProgramAuthCallbackPage.tsx'),
    ),
  },
  {
    path: appRoutes.cliAuth,
    title: 'login.signIn',
    component: lazyPage('cli-auth', () => import('./signin/CliOAuthPage.tsx')),
  },
  {
    path: appRoutes.authCallback,
    title: 'login.signIn',
    component: lazyPage('auth-callback', () => import('./signin/OAuthCallbackPage.tsx')),
  },
];
