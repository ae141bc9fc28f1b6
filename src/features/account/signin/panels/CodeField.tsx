import { CodeInput } from '../CodeInput.tsx';
import { useLogin, useLoginState } from '../LoginContext.ts';
import { changeForm } from '../loginStore.ts';
import { cooldownOf, sendCode, type FormWithCode } from '../sendCode.ts';

/** The code that proves the address or number of a form. */
export function CodeField({ form }: { form: FormWithCode }) {
  const login = useLogin();
  const { code } = useLoginState((state) => state[form]);
  const sending = useLoginState((state) => state.sendingCode);
  const [secondsLeft] = cooldownOf(login, form);
  return (
    <CodeInput
      value={code}
      onChange={(typed) => changeForm(login.store, form, { code: typed })}
      sending={sending}
      secondsLeft={secondsLeft}
      onSend={() => void sendCode(login, form)}
    />
  );
}
