/*
 * Draws one list row with an icon, two texts and, on the right, either a mark or a button. It
 * keeps no state, so the parent decides what is granted and which label the button has.
 */
import type { PermissionState } from '#features/microphone/devices/permissionStates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { CheckIcon, type IconComponent } from '#ui/icons/icons.ts';

export interface PermissionGuideRowProps {
  icon: IconComponent;
  title: string;
  description: string;
  /**
   * 'granted' takes precedence over `action`. Any other state shows the button if there is an
   * action, and otherwise leaves the right side empty.
   */
  state: PermissionState;
  /** Label of the button that grants the permission. Undefined if the user can't change the permission here. */
  action?: string;
  /**
   * The result is discarded, so a returned promise isn't awaited; progress is visible only through
   * `busy`.
   */
  onAction?: () => unknown;
  busy: boolean;
}

/** Shows a permission that a recording needs, and whether it is granted. */
export function PermissionGuideRow({
  icon: Icon,
  title,
  description,
  state,
  action,
  onAction,
  busy,
}: PermissionGuideRowProps) {
  const { t } = useTranslation();
  return (
    <li className="flex items-center gap-3">
      <span
        aria-hidden
        className="grid size-10 shrink-0 place-items-center rounded-md bg-accent-soft text-accent"
      >
        <Icon size={18} />
      </span>
      <span className="min-w-0 flex-1">
        <span className="block font-medium">{title}</span>
        <span className="block text-[0.8125rem] text-muted">{description}</span>
      </span>
      {state === 'granted' && (
        <span className="flex shrink-0 items-center gap-1 text-[0.8125rem] text-muted">
          <CheckIcon size={15} className="text-accent" />
          {t('record.guide.allowed')}
        </span>
      )}
      {state !== 'granted' && action && (
        <Button variant="link" size="sm" disabled={busy} onClick={() => void onAction?.()}>
          {action}
        </Button>
      )}
    </li>
  );
}
