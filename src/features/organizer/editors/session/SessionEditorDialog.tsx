import { useEffect, useEffectEvent, useState } from 'react';
import { useNavigationType } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { OrganizerLoadFailed } from '../../OrganizerLoadFailed.tsx';
import { useKeyedSaving } from '../../useKeyedSaving.ts';
import { useOpenings } from '#ui/sheet/useOpenings.ts';
import { readEditedSession } from './readEditedSession.ts';
import { SessionForm } from './SessionForm.tsx';
import { parseSessionTarget } from './sessionForm.ts';

interface SessionEditorDialogProps {
  slug: string;
  open: boolean;
  /** "new" or the id of a session, as in the URL. */
  target: string;
  requestedVenueId?: number;
  onChanged: () => Promise<void>;
  onClose: () => void;
}

/**
 * Shows the window in which an organizer edits a session. Closes by itself if the session doesn't exist or has been
 * deleted.
 */
export function SessionEditorDialog({
  slug,
  open,
  target,
  requestedVenueId,
  onChanged,
  onClose,
}: SessionEditorDialogProps) {
  const { t } = useTranslation();
  const toast = useToast();
  const { pending, save } = useKeyedSaving();
  const openings = useOpenings(open);
  const isWayBack = useNavigationType() === 'POP';
  const wanted = open ? parseSessionTarget(target) : undefined;
  const loaded = useLoaded(wanted && `${slug} ${wanted}`, () => readEditedSession(slug, wanted!));
  const { value, error, replace, reload, refresh } = loaded;
  useRevalidation(refresh, {
    always: true,
    canRefresh: () => value !== undefined && pending === '',
  });

  const isMissing = open && (!wanted || (value && wanted !== 'new' && !value.session));
  /** Remembers that the session doesn't exist, because `isMissing` is false once the window has closed. */
  const [isGone, setGone] = useState(false);
  if (open && isGone !== Boolean(isMissing)) setGone(!isGone);
  const closeMissing = useEffectEvent(() => {
    onClose();
    if (!wanted) return;
    toast(t('common.contentNotFound'), 'info');
    void onChanged();
  });
  useEffect(() => {
    if (isMissing) closeMissing();
  }, [isMissing]);
  const title = t(
    target === 'new' ? 'conference.manage.addSession' : 'conference.manage.editSession',
  );
  return (
    <EditorSheet
      kind="conferenceSession"
      title={title}
      width={680}
      open={open}
      saving={pending !== ''}
      isLeft={isWayBack || isGone}
      onClose={onClose}
    >
      {value && !isMissing && (
        <SessionForm
          key={openings}
          edited={value}
          requestedVenueId={requestedVenueId}
          pending={pending}
          save={save}
          onRead={(session) => replace({ ...value, session })}
          onReload={async () => replace(await readEditedSession(slug, wanted!))}
          onChanged={onChanged}
          onClose={onClose}
        />
      )}
      {!value &&
        (error === undefined ? (
          <Skeleton variant="rows" />
        ) : (
          <OrganizerLoadFailed cause={error} onRetry={reload} />
        ))}
    </EditorSheet>
  );
}
