import { type Login, typedIdentifier } from './login.ts';
import { changeForm, type LoginMode } from './loginStore.ts';

/** Shows another form. Who has said who they are need not say it again there. */
export function showMode(login: Login, mode: LoginMode): void {
  const { store } = login;
  const identifier = typedIdentifier(login);
  if (!store.getState()[mode].identifier) changeForm(store, mode, { identifier });
  login.takeBackToast();
  store.setState({ mode });
}
