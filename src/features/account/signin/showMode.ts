import { plainIdentifier } from '#models/accounts/plainIdentifier.ts';
import { type Login, shownMode, typedIdentifier } from './login.ts';
import { changeIdentifier, type LoginMode } from './loginStore.ts';
import { sentCode } from './sentCode.ts';

/** Shows another form, and copies the email address or phone number from the current form. */
export function showMode(login: Login, mode: LoginMode): void {
  const { store, can } = login;
  const identifier = typedIdentifier(login);
  const form = shownMode({ mode }, can);
  if (identifier && identifier !== plainIdentifier(store.getState()[form].identifier))
    changeIdentifier(store, form, identifier);
  login.dismissToast();
  sentCode.remove();
  store.setState({ mode, refused: undefined });
}
