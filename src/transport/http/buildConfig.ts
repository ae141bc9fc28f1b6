import '#unbuilt.ts';

export interface BuildConfig {
  /** "shell" is the bundle that the mobile shell carries; other hosts show the "browser" build. */
  target: 'browser' | 'shell';
  apiBasePath: string;
  apiOrigin: string;
  siteOrigin: string;
  appVersion: string;
  wechatAppId: string;
  wechatRedirectOrigin: string;
  profileImageOrigin: string;
}

/** The mobile shell puts the settings of its bundle on the page, so that one build serves every host. */
const packaged = (globalThis as { vorlaneBuild?: Partial<BuildConfig> }).vorlaneBuild;

export const buildConfig: Readonly<BuildConfig> = {
  target: 'browser',
  apiBasePath: '/api/v1',
  apiOrigin: '',
  siteOrigin: '',
  appVersion: '0.1.0',
  wechatAppId: '',
  wechatRedirectOrigin: '',
  profileImageOrigin: '',
  ...packaged,
};

export const effectiveSiteOrigin = (): string =>
  buildConfig.target === 'shell' ? buildConfig.siteOrigin : location.origin;
