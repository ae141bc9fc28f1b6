/** Stores an impersonation in this tab, as if an administrator had started it one minute before its end. */
export function impersonate(token: string, username = 'Ann'): void {
  sessionStorage.setItem('vorlane.impersonation.token', token);
  sessionStorage.setItem('vorlane.impersonation.user', JSON.stringify({ username }));
  sessionStorage.setItem('vorlane.impersonation.expires_at', String(Date.now() + 60_000));
}
