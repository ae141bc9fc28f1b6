/*
 * Feeds settings objects to `validateBuildConfig` and checks either the stored values or the
 * message of the first error. The last test imports the module anew, because `buildConfig` is
 * computed once, while the module loads.
 */
import { expect, test, vi } from 'vitest';
import { validateBuildConfig } from './buildConfig.ts';

/**
 * Leaves out both own origins, which the validator then stores as empty strings.
 */
const browser = {
  target: 'browser',
  apiBasePath: '/api/v1',
  appVersion: '1.2.3',
  wechatAppId: 'wx1',
  wechatRedirectOrigin: 'https://vorlane.example',
  profileImageOrigin: 'https://images.example',
};
const shell = {
  ...browser,
  target: 'shell',
  apiOrigin: 'https://api.example',
  siteOrigin: 'http://site.example',
};

test.each([
  [
    { ...browser, apiBasePath: ' /api/v1/ ' },
    { apiBasePath: '/api/v1', apiOrigin: '' },
  ],
  [{ ...browser, apiBasePath: '/' }, { apiBasePath: '/' }],
  [{ ...shell, apiOrigin: 'https://api.example:8443/' }, { apiOrigin: 'https://api.example:8443' }],
])('trims and normalises settings %#', (settings, stored) => {
  expect(validateBuildConfig(settings)).toMatchObject(stored);
});

test.each([
  [{ ...browser, target: 'desktop' }, 'Build target must be "browser" or "shell", got "desktop"'],
  [{ ...browser, apiBasePath: ' ' }, 'API base path is required'],
  [{ ...browser, apiBasePath: '//api' }, 'API base path must be an absolute same-origin path'],
  [{ ...browser, siteOrigin: 'https://x.y' }, 'Site origin must be empty for the browser build'],
  [{ ...shell, appVersion: 7, apiOrigin: '' }, 'App version is required'],
  [{ ...shell, apiOrigin: 'api.example' }, 'API origin must be an absolute URL'],
  [{ ...shell, apiOrigin: 'ftp://api.example' }, 'API origin must be http(s)'],
  [{ ...shell, apiOrigin: 'https://a.b/api' }, 'API origin must be a bare origin without a path'],
  [{ ...shell, apiOrigin: 'https://a.b:443' }, 'API origin must be a bare origin without a path'],
  [{ ...shell, wechatRedirectOrigin: 'http://a.b' }, 'Wechat redirect origin must use https'],
])('refuses invalid settings with a message %#', (settings, message) => {
  expect(() => validateBuildConfig(settings)).toThrow(new Error(message));
});

test('an API base path of "/" gives an empty URL prefix', async () => {
  vi.stubGlobal('vorlaneBuild', { apiBasePath: '/' });
  // The import at the top has already evaluated the module, so without this the stub would have no
  // effect. The validator keeps "/", and `apiBaseUrl` then strips that slash.
  vi.resetModules();
  const { apiBaseUrl } = await import('./buildConfig.ts');
  expect(`${apiBaseUrl()}/users/me`).toBe('/users/me');
});
