import type { AuthConfig } from '#features/account/session/authConfig.ts';
import { ownEmail, type User } from '#features/account/user/user.ts';

export type SignInMethod = 'email' | 'phone' | 'wechat' | 'apple';

/** Whether the user can sign in this way. Old accounts have no bindings, so their other fields decide. */
export function isBound(user: User | null, method: SignInMethod): boolean {
  if (!user) return false;
  const { auth_bindings: bindings, phone, wechat_bound: wechat } = user;
  if (bindings.length > 0) return bindings.some(({ provider }) => provider === method);
  const byField = {
    email: ownEmail(user) !== '',
    phone: Boolean(phone),
    wechat,
    apple: false,
  };
  return byField[method];
}

/** Whether the service lets users add this way to sign in. */
export function isOffered(config: AuthConfig | undefined, method: SignInMethod): boolean {
  const way = config?.provider_capabilities.find(({ provider }) => provider === method);
  const needsCode = method === 'email' || method === 'phone';
  return way?.binding_enabled === true && (!needsCode || way.code_delivery_enabled);
}

/** Whether the user can unbind their Apple ID. Without another way to sign in, they would lose the account. */
export const canUnbindApple = (user: User | null): boolean =>
  user?.auth_bindings.some(({ provider }) => provider !== 'apple') === true;
