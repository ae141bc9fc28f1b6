/*
 * Chooses the panel of the sign-in page and its title. The conditions run in order of priority, so
 * a demanded invite for Apple wins over a WeChat ticket.
 */
import type { TextKey } from '#i18n/keys.ts';
import { registrationLabel } from './capabilities.ts';
import { type Login, shownMode } from './login.ts';
import type { LoginMode, LoginState } from './loginStore.ts';

export type Panel = 'apple' | 'wechat' | 'miniProgram' | LoginMode;

/** Returns the form to show below the title. An unfinished sign-in through Apple or WeChat comes first. */
export function shownPanel(
  state: Pick<LoginState, 'mode' | 'appleNeedsInvite' | 'showsOtherMethods'>,
  { can, wechatTicket }: Pick<Login, 'can' | 'wechatTicket'>,
): Panel {
  if (state.appleNeedsInvite) return 'apple';
  if (wechatTicket) return 'wechat';
  // A password reset skips this panel, so its form can be shown in the mini program too.
  if (can.miniProgram && !state.showsOtherMethods && state.mode !== 'reset') return 'miniProgram';
  return shownMode(state, can);
}

/**
 * Past the first two panels the title follows the requested mode, so `miniProgram` with mode
 * `register` gets the registration label.
 */
export function titleOf(panel: Panel, mode: LoginMode, { can }: Pick<Login, 'can'>): TextKey {
  if (panel === 'apple') return 'appleSignIn.button';
  if (panel === 'wechat') return 'wechatBind.title';
  if (mode === 'register') return registrationLabel(can);
  return mode === 'reset' ? 'login.resetTitle' : 'login.title';
}
