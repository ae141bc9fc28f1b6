import { takeAuthConfig } from '#features/account/requestAuthConfig.ts';
import type { AuthConfig } from '#features/account/session/authConfig.ts';
import type { ReferralAttribution } from '#features/account/session/referral.ts';
import { canRegister, capabilitiesOf } from './capabilities.ts';
import type { LoginMode, LoginStore } from './loginStore.ts';

/** Who can only come in with a code begins there, unless they were sent here to register. */
function firstMode(
  config: AuthConfig,
  referral: ReferralAttribution | undefined,
): { mode?: LoginMode } {
  const can = capabilitiesOf(config, { wechat: false, apple: false, miniProgram: false });
  const registers = referral !== undefined && canRegister(can);
  return can.codeSignIn && !can.passwordSignIn && !registers ? { mode: 'sms' } : {};
}

/** Fills the page with the ways in that the service offers. */
export async function loadConfig(
  store: LoginStore,
  referral: ReferralAttribution | undefined,
): Promise<void> {
  store.setState({ configLoading: true, configFailure: undefined });
  try {
    const config = await takeAuthConfig();
    store.setState({ config, configLoading: false, ...firstMode(config, referral) });
  } catch (configFailure) {
    store.setState({ config: undefined, configLoading: false, configFailure });
  }
}
