/*
 * Shows one button that asks for confirmation and then reports the opposite status to its parent:
 * "draft" for a published conference, "published" otherwise. It sends no request itself. The
 * parent's `pending` key decides whether the button shows progress, for its own change, or is
 * disabled, for another one.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { Button } from '#ui/base/Button.tsx';
import { ConfirmDialog } from '#ui/sheet/ConfirmDialog.tsx';
import type { ChangeKey } from './manageActions.ts';

interface ConferencePublishToggleProps {
  conference: ConferenceRecord;
  pending: ChangeKey | '';
  onChange: (status: ConferenceRecord['status']) => void;
}

/** Publishes or unpublishes a conference, after a dialog has explained the consequences. */
export function ConferencePublishToggle({
  conference,
  pending,
  onChange,
}: ConferencePublishToggleProps) {
  const { t } = useTranslation();
  const { conference_id, etag, status, name } = conference;
  /**
   * Identifies the version of the conference. If the conference changes while the dialog is open, the dialog closes.
   */
  const version = [conference_id, etag, status].join(' ');
  // Holds the version that the question was asked about instead of a boolean. After a click at "7
  // a draft", a reload that brings etag "b" makes the version "7 b draft", which no longer
  // matches.
  const [asked, setAsked] = useState<string>();
  const isPublished = status === 'published';
  const label = t(
    isPublished ? 'conference.manage.unpublishConference' : 'conference.manage.publishConference',
  );
  return (
    <>
      <Button
        variant={isPublished ? 'secondary' : 'primary'}
        size="sm"
        disabled={pending !== '' && pending !== 'conference:status'}
        loading={pending === 'conference:status'}
        onClick={() => setAsked(version)}
      >
        {label}
      </Button>
      <ConfirmDialog
        open={asked === version}
        title={t(
          isPublished ? 'conference.sharing.unpublishTitle' : 'conference.sharing.publishTitle',
        )}
        description={
          <span className="grid gap-1">
            <b className="font-semibold">{name}</b>
            {t(isPublished ? 'conference.sharing.unpublishHint' : 'conference.sharing.publishHint')}
          </span>
        }
        confirmLabel={label}
        danger={isPublished}
        onConfirm={() => {
          // Closes the dialog in any case, but reports nothing if another change has started since
          // it was opened.
          setAsked(undefined);
          if (!pending) onChange(isPublished ? 'draft' : 'published');
        }}
        onCancel={() => setAsked(undefined)}
      />
    </>
  );
}
