interface MiniProgramSettings {
  /** Whether the mini program succeeds in opening its pages. */
  opens?: boolean;
  /** Whether WeChat's script has already been loaded. */
  scriptLoaded?: boolean;
}

export interface MiniProgramDouble {
  /** Messages that the page has sent to the mini program. */
  messages: unknown[];
  /** The URLs of the mini program's own pages that the client wanted to open. */
  pages: string[];
}

/** Simulates the WeChat mini program around this page. */
export function installMiniProgram({
  opens = true,
  scriptLoaded = true,
}: MiniProgramSettings = {}): MiniProgramDouble {
  const messages: unknown[] = [];
  const pages: string[] = [];
  const miniProgram = {
    postMessage: ({ data }: { data: unknown }) => void messages.push(data),
    navigateTo({ url, success, fail }: { url: string; success(): void; fail(): void }) {
      pages.push(url);
      if (opens) success();
      else fail();
    },
  };
  Object.assign(window, { __wxjs_environment: 'miniprogram' });
  if (scriptLoaded) Object.assign(window, { wx: { miniProgram } });
  return { messages, pages };
}
