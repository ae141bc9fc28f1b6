import { createContext, use } from 'react';
import { useStore } from 'zustand';
import { useAuthStore } from '#features/account/session/authStore.ts';
import type { Login } from './login.ts';
import type { LoginState } from './loginStore.ts';

export const LoginContext = createContext<Login | undefined>(undefined);

/** The sign-in page around a component. */
export const useLogin = (): Login => use(LoginContext)!;

/** The component draws again when this part of the page's state changes. */
export const useLoginState = <Part>(select: (state: LoginState) => Part): Part =>
  useStore(useLogin().store, select);

/** Whether a sign-in is under way, so that no other can begin. */
export function useBusy(): boolean {
  const trying = useLoginState(({ attempt }) => attempt !== undefined);
  const loading = useAuthStore((session) => session.loading);
  return trying || loading;
}
