/*
 * Renders NotBuiltPage with the sign-in title and reads nothing from the address.
 */
import '#unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function MiniProgramAuthCallbackPage() {
  return <NotBuiltPage titleKey="login.signIn" />;
}
