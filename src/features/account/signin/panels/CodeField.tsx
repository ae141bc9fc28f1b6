import { CodeInput } from '../CodeInput.tsx';
import { useLogin, useLoginState } from '../LoginContext.ts';
import { changeForm } from '../loginStore.ts';
import { cooldownOf, sendCode, type FormWithCode } from '../sendCode.ts';

/** Input for the code that was sent to the email address or phone number of a form. */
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
