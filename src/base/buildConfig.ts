import { version } from '../../package.json';

export interface BuildConfig {
  /** "shell" is the build that is shipped inside the mobile shell. All other hosts use the "browser" build. */
  target: 'browser' | 'shell';
  /** The path of the API on its origin, without a slash at the end. */
  apiBasePath: string;
  /** Empty in a browser build, as is `siteOrigin`: the page's own origin serves the API and the site. */
  apiOrigin: string;
  siteOrigin: string;
  appVersion: string;
  wechatAppId: string;
  /** The origin to which WeChat redirects after a sign-in that the desktop shell began in the system browser. */
  wechatRedirectOrigin: string;
  profileImageOrigin: string;
}

function requireTarget(value: unknown): BuildConfig['target'] {
  if (value === 'browser' || value === 'shell') return value;
  throw new Error(`Build target must be "browser" or "shell", got ${JSON.stringify(value)}`);
}

function requireText(value: unknown, label: string): string {
  const text = typeof value === 'string' ? value.trim() : '';
  if (text === '') throw new Error(`${label} is required`);
  return text;
}

function requireBasePath(value: unknown): string {
  const path = requireText(value, 'API base path');
  if (!path.startsWith('/') || path.startsWith('//'))
    throw new Error('API base path must be an absolute same-origin path');
  return path.replace(/\/+$/, '') || '/';
}

function parseAddress(text: string, label: string): URL {
  try {
    return new URL(text);
  } catch {
    throw new Error(`${label} must be an absolute URL`);
  }
}

function requireOrigin(value: unknown, label: string): string {
  const text = requireText(value, label);
  const { protocol, origin } = parseAddress(text, label);
  if (protocol !== 'https:' && protocol !== 'http:') throw new Error(`${label} must be http(s)`);
  if (text.replace(/\/+$/, '') !== origin)
    throw new Error(`${label} must be a bare origin without a path`);
  return origin;
}

function requireHttpsOrigin(value: unknown, label: string): string {
  const origin = requireOrigin(value, label);
  if (!origin.startsWith('https:')) throw new Error(`${label} must use https`);
  return origin;
}

function requireNoOrigin(value: unknown, label: string): string {
  if (value === undefined || value === '') return '';
  throw new Error(`${label} must be empty for the browser build`);
}

/** Checks the settings of a build in a fixed order. Throws at the first invalid setting. */
export function validateBuildConfig(
  settings: Partial<Record<keyof BuildConfig, unknown>>,
): Readonly<BuildConfig> {
  const target = requireTarget(settings.target);
  const ownOrigin = target === 'shell' ? requireOrigin : requireNoOrigin;
  return {
    target,
    apiBasePath: requireBasePath(settings.apiBasePath),
    appVersion: requireText(settings.appVersion, 'App version'),
    wechatAppId: requireText(settings.wechatAppId, 'Wechat app id'),
    wechatRedirectOrigin: requireHttpsOrigin(
      settings.wechatRedirectOrigin,
      'Wechat redirect origin',
    ),
    profileImageOrigin: requireHttpsOrigin(settings.profileImageOrigin, 'Profile image origin'),
    apiOrigin: ownOrigin(settings.apiOrigin, 'API origin'),
    siteOrigin: ownOrigin(settings.siteOrigin, 'Site origin'),
  };
}

/** The mobile shell sets `vorlaneBuild` on the page, so that the same build works in every host. */
const packaged = (globalThis as { vorlaneBuild?: Partial<BuildConfig> }).vorlaneBuild;

export const buildConfig = validateBuildConfig({
  target: import.meta.env.VITE_TARGET,
  apiBasePath: import.meta.env.VITE_API_BASE_PATH,
  apiOrigin: import.meta.env.VITE_API_ORIGIN,
  siteOrigin: import.meta.env.VITE_SITE_ORIGIN,
  appVersion: version,
  wechatAppId: import.meta.env.VITE_WECHAT_APP_ID,
  wechatRedirectOrigin: import.meta.env.VITE_WECHAT_REDIRECT_ORIGIN,
  profileImageOrigin: import.meta.env.VITE_PROFILE_IMAGE_ORIGIN,
  ...packaged,
});

/** Returns the URL prefix of all API calls. In a browser build this is only a path. */
export const apiBaseUrl = (): string =>
  (buildConfig.apiOrigin + buildConfig.apiBasePath).replace(/\/$/, '');

/** Returns the origin for links that are sent to other people. */
export const effectiveSiteOrigin = (): string =>
  buildConfig.target === 'shell' ? buildConfig.siteOrigin : location.origin;
