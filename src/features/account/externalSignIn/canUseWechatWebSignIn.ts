import { storedText } from '#base/stored.ts';
import { isMiniProgram } from '#hosts/miniProgram.ts';

/** Whether the browser can go to WeChat and be recognised when it comes back. */
export function canUseWechatWebSignIn(): boolean {
  const probe = storedText('vorlane.wechat.probe');
  probe.write('kept');
  const keeps = probe.read() === 'kept';
  probe.remove();
  return keeps && !isMiniProgram();
}
