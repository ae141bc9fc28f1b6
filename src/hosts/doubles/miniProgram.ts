interface MiniProgramSettings {
  /** Whether the mini program opens the pages that it is asked for. */
  opens?: boolean;
  /** Whether WeChat's script is already on the page. */
  scriptLoaded?: boolean;
}

export interface MiniProgramDouble {
  /** What the page told the mini program. */
  messages: unknown[];
  /** The pages of the mini program that were asked for. */
  pages: string[];
}

/** Shows the page as the web view of the WeChat mini program does. */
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
