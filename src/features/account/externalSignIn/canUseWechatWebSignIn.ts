import { storedText } from '#base/stored.ts';
import { isMiniProgram } from '#hosts/miniProgram.ts';

/**
 * Whether the user can sign in on WeChat's page. This requires local storage, which holds the state of the sign-in
 * until the browser returns.
 */
export function canUseWechatWebSignIn(): boolean {
  const probe = storedText('vorlane.wechat.probe');
  probe.write('kept');
  const keeps = probe.read() === 'kept';
  probe.remove();
  return keeps && !isMiniProgram();
}
