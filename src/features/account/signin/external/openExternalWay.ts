import type { Login } from '../login.ts';
import { trySignIn } from '../trySignIn.ts';

/** Sign-in methods that few users need, so each loads at its first use. */
const ways = {
  wechat: async () => (await import('./signInWithWechat.ts')).signInWithWechat,
  apple: async () => (await import('./signInWithApple.ts')).signInWithApple,
  miniProgram: async () => (await import('./signInWithMiniProgram.ts')).signInWithMiniProgram,
};

export const openExternalWay = (login: Login, way: keyof typeof ways): Promise<void> =>
  trySignIn(login, way, async () => {
    try {
      const signIn = await ways[way]();
      await signIn(login);
    } catch (failure) {
      login.reportFailure(failure);
    }
  });
