/*
 * Default export that renders NotBuiltPage titled with the sign-in text.
 */
import '#unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function LoginPage() {
  return <NotBuiltPage titleKey="login.signIn" />;
}
