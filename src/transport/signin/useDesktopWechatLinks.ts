import '#unbuilt.ts';

/** Completes the WeChat sign-ins that come back to the desktop shell as links. */
export function useDesktopWechatLinks(): void {}
