import { isSecureAddress } from '#base/secureAddress.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { isMiniProgram } from './miniProgram.ts';

interface MiniProgramApi {
  postMessage(mail: { data: unknown }): void;
  navigateTo?(page: { url: string; success(): void; fail(): void }): void;
}

/** The page that the mini program's share menu offers to share. */
export interface MiniProgramShare {
  title: string;
  path: string;
  imageUrl: string | null;
}

const loadLimitMs = 10_000;
const openLimitMs = 5000;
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
      setTimeout(resolve, loadLimitMs);
      document.head.append(script);
    }),
);

/** Returns the API of the mini program, or null if there is none or its script doesn't load. */
export async function loadMiniProgramApi(): Promise<MiniProgramApi | null> {
  if (!isMiniProgram()) return null;
  if (!findApi()) await loadScript();
  return findApi();
}

/** Whether a path belongs to this site, without a query, a fragment or spaces. */
const isInAppPath = (path: string): boolean => /^\/(?!\/)[^?#\s]*$/.test(path);

/** Sets the page that the mini program's share menu offers. With null, the mini program chooses by itself. */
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
    // The share menu keeps what it offered before.
  }
}

/** Opens a page of the mini program. Returns whether the page has opened. */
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
    // If this page is hidden, the new page is probably open already, so keep waiting for `success`.
    const wait = () => {
      timer = setTimeout(() => (document.hidden ? wait() : answer(false)), openLimitMs);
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
