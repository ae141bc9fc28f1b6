import { createContext, use } from 'react';
import { useStore } from 'zustand';
import type { Login } from './login.ts';
import type { LoginState } from './loginStore.ts';

export const LoginContext = createContext<Login | undefined>(undefined);

/** The sign-in page around a component. */
export const useLogin = (): Login => use(LoginContext)!;

/** The component draws again when this part of the page's state changes. */
export const useLoginState = <Part>(select: (state: LoginState) => Part): Part =>
  useStore(useLogin().store, select);

/** Whether an attempt is under way, so that no other can begin. */
export const useBusy = (): boolean => useLoginState(({ attempt }) => attempt !== undefined);
