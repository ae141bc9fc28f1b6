import { isSecureAddress } from '#base/secureAddress.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { isMiniProgram } from './miniProgram.ts';

interface MiniProgramApi {
  postMessage(mail: { data: unknown }): void;
  navigateTo?(page: { url: string; success(): void; fail(): void }): void;
}

/** What the mini program's own share menu offers. */
export interface MiniProgramShare {
  title: string;
  path: string;
  imageUrl: string | null;
}

const loadLimit = 10_000;
const openLimit = 5000;
const longestTitle = 64;

function findApi(): MiniProgramApi | null {
  const { wx } = globalThis as { wx?: { miniProgram?: MiniProgramApi } };
  return typeof wx?.miniProgram?.postMessage === 'function' ? wx.miniProgram : null;
}

const loadScript = singleFlight(
  () =>
    new Promise<void>((resolve) => {
      const script = document.createElement('script');
      script.src = import.meta.env.VITE_WECHAT_SCRIPT_URL;
      script.async = true;
      script.onload = script.onerror = () => resolve();
      setTimeout(resolve, loadLimit);
      document.head.append(script);
    }),
);

/** The mini program around this page, or null where there is none or its script does not load. */
export async function loadMiniProgramApi(): Promise<MiniProgramApi | null> {
  if (!isMiniProgram()) return null;
  if (!findApi()) await loadScript();
  return findApi();
}

/** A path of this site without query, fragment or blanks. */
const isInAppPath = (path: string): boolean => /^\/(?!\/)[^?#\s]*$/.test(path);

/** Tells the share menu what to share for this page; null leaves it to the mini program. */
export async function postMiniProgramShare(share: MiniProgramShare | null): Promise<void> {
  const message = {
    type: 'appshell:share',
    pagePath: location.pathname,
    share: share && isInAppPath(share.path) ? share : null,
  };
  const api = await loadMiniProgramApi();
  try {
    api?.postMessage({ data: message });
  } catch {
    // The menu then shares what it shared before.
  }
}

/** Opens a page of the mini program, and tells whether it opened. */
export async function openMiniProgramPage(
  page: string,
  query: Record<string, string>,
): Promise<boolean> {
  const api = await loadMiniProgramApi();
  if (!api?.navigateTo) return false;
  return new Promise((resolve) => {
    let timer: ReturnType<typeof setTimeout>;
    const answer = (opened: boolean) => {
      clearTimeout(timer);
      resolve(opened);
    };
    // While the opened page covers this one, nobody can tell whether it is still opening.
    const wait = () => {
      timer = setTimeout(() => (document.hidden ? wait() : answer(false)), openLimit);
    };
    wait();
    try {
      const values = Object.entries(query).map(
        ([name, value]) => `${name}=${encodeURIComponent(value)}`,
      );
      const url = `/pages/${page}/index?${values.join('&')}`;
      api.navigateTo!({ url, success: () => answer(true), fail: () => answer(false) });
    } catch {
      answer(false);
    }
  });
}

export const copyTextInMiniProgram = async (text: string): Promise<boolean> =>
  text !== '' && openMiniProgramPage('web/copy-text', { text });

export const previewImageInMiniProgram = async (url: string): Promise<boolean> =>
  isSecureAddress(url) && openMiniProgramPage('web/preview-image', { url });

export async function shareToMiniProgramTimeline({
  title,
  path,
}: {
  title: string;
  path: string;
}): Promise<boolean> {
  const shownTitle = [...title.trim()].slice(0, longestTitle).join('');
  if (shownTitle === '' || !isInAppPath(path)) return false;
  return openMiniProgramPage('web/share-timeline', { title: shownTitle, path });
}

export function miniProgramShareTitle(title: string): string {
  const shownTitle = title.trim();
  return shownTitle ? `${shownTitle}｜Vorlane 纪要` : 'Vorlane 纪要';
}
