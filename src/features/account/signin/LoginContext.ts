import { createContext, use } from 'react';
import { useStore } from 'zustand';
import { useAuthStore } from '#features/account/session/authStore.ts';
import type { Login } from './login.ts';
import type { LoginState } from './loginStore.ts';

export const LoginContext = createContext<Login | undefined>(undefined);

/** Returns the context of the sign-in page: its store, its settings and its helpers. */
export const useLogin = (): Login => use(LoginContext)!;

/** Returns a part of the sign-in page's state. The component renders again when this part changes. */
export const useLoginState = <Part>(select: (state: LoginState) => Part): Part =>
  useStore(useLogin().store, select);

/** Whether a sign-in is running. No other sign-in can start until it ends. */
export function useBusy(): boolean {
  const trying = useLoginState(({ runningMethod }) => runningMethod !== undefined);
  const loading = useAuthStore((session) => session.loading);
  return trying || loading;
}
