/*
 * Presents an invitation preview as a card and leaves both decisions to its parent through
 * callbacks. It keeps no state: the parent passes `accepting` while the request runs, and the
 * buttons follow it.
 */
import type { InvitationPreviewRecord } from '#features/projects/memberRecords.ts';
import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { FolderIcon } from '#ui/icons/icons.ts';
import { Avatar } from '#ui/status/Avatar.tsx';

/**
 * The inputs of the card. Loading the preview, accepting and navigating are the parent's work.
 */
interface InvitationCardProps {
  /**
   * Some parts may be absent. Without an inviter the card drops the avatar and uses the anonymous
   * sentence, and without `expires_at` it omits the line about expiry. An empty `avatar_url` is
   * passed on as undefined.
   */
  invitation: InvitationPreviewRecord;
  /**
   * True while the acceptance is being sent. It disables the "later" button and puts the accept
   * button in its loading state, so the user can't choose "later" halfway through.
   */
  accepting: boolean;
  onAccept: () => void;
  /**
   * Called when the user postpones the decision. The card itself sends nothing, so the invitation
   * isn't declined by this.
   */
  onLater: () => void;
}

/** Shows who invites the user to which project, and with which role. */
export function InvitationCard({
  invitation: { inviter, project_name, role, expires_at },
  accepting,
  onAccept,
  onLater,
}: InvitationCardProps) {
  const { t } = useTranslation();
  // The short name matches the `project` placeholder of the texts below.
  const project = project_name;
  return (
    <section className="vl-card flex flex-col items-center gap-4 px-6 py-10 text-center">
      <span className="grid size-14 place-items-center rounded-lg bg-accent-soft text-accent">
        <FolderIcon size={28} strokeWidth={1.6} />
      </span>
      <div className="grid justify-items-center gap-2">
        <h2 className="text-xl font-semibold text-balance wrap-anywhere">{project}</h2>
        <p className="text-sm text-balance wrap-anywhere text-muted">
          {inviter && (
            <Avatar
              name={inviter.display_name}
              src={inviter.avatar_url || undefined}
              size={22}
              className="mr-2 align-middle"
            />
          )}
          {inviter
            ? t('projects.polish.invitedTo', { name: inviter.display_name, project })
            : t('projects.polish.invitedToAnon', { project })}
        </p>
      </div>
      <div className="grid gap-1 text-sm text-pretty">
        <p>
          {t('projects.join.role', { role: t(`projects.roles.${role}`) })}
          {' · '}
          {t(`projects.roleHints.${role}`)}
        </p>
        {expires_at && (
          <p className="text-muted">
            {t('projects.join.expires', { date: formatDateTime(expires_at) })}
          </p>
        )}
      </div>
      <div className="flex flex-wrap justify-center gap-2 pt-2">
        <Button variant="secondary" disabled={accepting} onClick={onLater}>
          {t('projects.polish.later')}
        </Button>
        <Button loading={accepting} onClick={onAccept}>
          {t('projects.join.accept')}
        </Button>
      </div>
    </section>
  );
}
