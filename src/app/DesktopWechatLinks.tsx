import { useDesktopWechatLinks } from '#features/account/externalSignIn/useDesktopWechatLinks.ts';

/** Keeps the desktop shell's WeChat links served while any page is shown. */
export function DesktopWechatLinks() {
  useDesktopWechatLinks();
  return null;
}
