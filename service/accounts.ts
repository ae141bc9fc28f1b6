import type { State } from './ground/state.ts';

export interface Account {
  id: number;
  username: string;
  email: string;
  phone: string;
  /** Salted digest; absent while none was chosen. */
  password?: string;
  onboarded: boolean;
  createdAt: string;
}

export const accountsOf = (state: State) => state.table<Account>('accounts');
