/*
 * Shows the shared NotBuiltPage under the sign-in title, without any logic.
 */
import '#unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function CliOAuthPage() {
  return <NotBuiltPage titleKey="login.signIn" />;
}
