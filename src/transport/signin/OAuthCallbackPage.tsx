/*
 * Renders only NotBuiltPage, with the sign-in text as its title.
 */
import '#unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function OAuthCallbackPage() {
  return <NotBuiltPage titleKey="login.signIn" />;
}
