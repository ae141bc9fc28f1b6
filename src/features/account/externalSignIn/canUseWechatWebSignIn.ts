import { storedText } from '#base/stored.ts';
import { isMiniProgram } from '#hosts/miniProgram.ts';

/**
 * Whether the user can sign in on WeChat's page. Local storage must work, because it holds the state that is checked
 * when the browser returns.
 */
export function canUseWechatWebSignIn(): boolean {
  const probe = storedText('vorlane.wechat.probe');
  probe.write('kept');
  const keeps = probe.read() === 'kept';
  probe.remove();
  return keeps && !isMiniProgram();
}
