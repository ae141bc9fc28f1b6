import { useEffect, useEffectEvent } from 'react';
import { useNavigationType } from 'react-router';
import { useTranslation } from '#texts/texts.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { OrganizerLoadFailed } from '../../OrganizerLoadFailed.tsx';
import { useKeyedSaving } from '../../useKeyedSaving.ts';
import { useOpenings } from '../useOpenings.ts';
import { readEditedSession } from './readEditedSession.ts';
import { SessionForm } from './SessionForm.tsx';
import { parseSessionTarget } from './sessionForm.ts';

interface SessionEditorDialogProps {
  slug: string;
  open: boolean;
  /** "new", or the id of a session, as the address has it. */
  target: string;
  requestedVenueId?: number;
  onChanged: () => Promise<void>;
  onClose: () => void;
}

/** The window in which an organizer prepares a session. It closes by itself where there is none. */
export function SessionEditorDialog({
  slug,
  open,
  target,
  requestedVenueId,
  onChanged,
  onClose,
}: SessionEditorDialogProps) {
  const { t } = useTranslation();
  const { pending, save } = useKeyedSaving();
  const openings = useOpenings(open);
  const isWayBack = useNavigationType() === 'POP';
  const wanted = open ? parseSessionTarget(target) : undefined;
  const loaded = useLoaded(wanted && `${slug} ${wanted}`, () => readEditedSession(slug, wanted!));
  const { value, error, replace, reload } = loaded;

  const isMissing = open && (!wanted || (value && wanted !== 'new' && !value.session));
  const closeMissing = useEffectEvent(() => onClose());
  useEffect(() => {
    if (isMissing) closeMissing();
  }, [isMissing]);

  async function readAgain(): Promise<boolean> {
    const fresh = await readEditedSession(slug, wanted!);
    replace(fresh);
    return wanted === 'new' || fresh.session !== undefined;
  }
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
      isLeft={isWayBack}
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
          onReload={readAgain}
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
