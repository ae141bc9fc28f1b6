/*
 * Renders a warning strip while an impersonation session can be read, and nothing otherwise. The
 * session is read by a plain function call during render, and the exit button clears it before it
 * leaves for the home page.
 */
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { clearImpersonation, readImpersonationSession } from '#transport/session/impersonation.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';

interface ImpersonationBannerProps {
  variant?: 'bar' | 'inline';
  /**
   * Stacks the content in a column and keeps the text for screen readers only, while a tooltip
   * shows it to everyone else.
   */
  collapsed?: boolean;
}

/**
 * `max()` keeps a minimum above the text of the bar: a safe area of 0 gives 0.375rem, and one of
 * 47px gives 47px.
 */
const looks = {
  bar: 'sticky top-0 z-50 justify-center px-4 py-1.5 pt-[max(0.375rem,env(safe-area-inset-top))]',
  inline: 'rounded-md px-3 py-2',
};

/** Reminds an administrator that they act as another user, and lets them end this. */
export function ImpersonationBanner({
  variant = 'bar',
  collapsed = false,
}: ImpersonationBannerProps) {
  const { t } = useTranslation();
  const session = readImpersonationSession();
  if (!session) return null;

  function exit(): void {
    // The session must be gone before the next page starts, or the banner would come back.
    // `location.assign` loads a new document, which also drops what was held in memory for the
    // other user.
    clearImpersonation();
    location.assign(appRoutes.home);
  }
  const text = t('impersonation.banner', { name: String(session.user.username) });
  return (
    <div
      data-tooltip={collapsed ? text : undefined}
      className={cn(
        'flex items-center gap-2 bg-[color-mix(in_oklab,rgb(var(--vl-warn))_12%,rgb(var(--vl-bg)))] text-xs text-ink',
        looks[variant],
        collapsed && 'flex-col px-1',
      )}
    >
      <span aria-hidden>{'⚠️'}</span>
      <span className={cn('min-w-0', collapsed && 'sr-only')}>{text}</span>
      <Button variant="link" size="sm" className="text-warn" onClick={exit}>
        {t('impersonation.exit')}
      </Button>
    </div>
  );
}
