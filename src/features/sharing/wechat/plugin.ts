/*
 * Wraps the native WeChat plugin: finds it, turns a share link into a mini program card and hands
 * the card over, throwing when the plugin isn't found.
 */
import { getMobilePlugin, type MiniProgramCard } from '#hosts/mobile.ts';

interface SharedLink {
  token: string;
  url: string;
  title: string;
  /** Version of the mini program that opens the link, such as `release`. */
  version: string;
}

export const findWechatSharePlugin = () =>
  getMobilePlugin('WechatShare', ['isAvailable', 'shareMiniProgram']);

/**
 * Also asks for `openMiniProgram`, which sharing alone doesn't need.
 */
const findOpener = () =>
  getMobilePlugin('WechatShare', ['isAvailable', 'shareMiniProgram', 'openMiniProgram']);

export const canOpenMiniProgram = (): boolean => findOpener() !== undefined;

export async function isWechatInstalled(): Promise<boolean> {
  try {
    // Without a plugin the chain gives undefined, which isn't `true`, so the result is false, just
    // as for a rejected call.
    return (await findWechatSharePlugin()?.isAvailable())?.available === true;
  } catch {
    return false;
  }
}

/**
 * Encoding keeps the token a single query value: `a&b` becomes `pages/scan/index?scene=a%26b`.
 */
const miniProgramScanPath = (token: string): string =>
  `pages/scan/index?scene=${encodeURIComponent(token)}`;

const cardOf = ({ token, url, title, version }: SharedLink): MiniProgramCard => ({
  userName: import.meta.env.VITE_WECHAT_MINI_PROGRAM,
  path: miniProgramScanPath(token),
  version,
  webpageUrl: url,
  title,
  description: '',
});

export async function shareMiniProgramCard(link: SharedLink): Promise<void> {
  const plugin = findWechatSharePlugin();
  if (!plugin) throw new Error('Native WeChat share is unavailable');
  await plugin.shareMiniProgram(cardOf(link));
}

export async function openMiniProgramCard(link: SharedLink): Promise<void> {
  const plugin = findOpener();
  if (!plugin) throw new Error('Native WeChat mini program is unavailable');
  const reply = await plugin.openMiniProgram(cardOf(link));
  // Only an explicit `launched: true` counts as success; an empty reply is a failure too.
  if (reply?.launched !== true) throw new Error('WeChat mini program launch was not accepted');
}
