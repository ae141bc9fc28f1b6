import { useMemo, useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useEdited } from '#ui/saving/useEdited.ts';
import { RelationSheet } from './edit/RelationSheet.tsx';
import { PeopleWorkspace } from './PeopleWorkspace.tsx';
import { sampleEdges, samplePeople } from './samplePeople.ts';

/** Shows the people around the user. A user who has no people yet can look at a sample. */
export function PeopleSection() {
  const { language } = useTranslation();
  const user = useAuthStore((session) => session.user);
  const relations = useProfileStore((state) => state.profile?.relations) ?? [];
  const [preview, setPreview] = useState<'enter' | 'leave'>();
  const { opening, edited, edit, close } = useEdited();
  const isEmpty = relations.length === 0;
  const isSample = isEmpty && preview === 'enter';
  // Leave the sample as soon as the user has people. Otherwise the sample would return after the last person is
  // deleted.
  if (!isEmpty && preview) setPreview(undefined);
  const sample = useMemo(
    () => (isSample && language ? { people: samplePeople(), edges: sampleEdges() } : undefined),
    [isSample, language],
  );

  return (
    <>
      <PeopleWorkspace
        key={`${user?.id} ${isSample}`}
        relations={sample?.people ?? relations}
        sampleEdges={sample?.edges}
        userName={getUserDisplayName(user)}
        transition={preview}
        onAdd={() => edit({})}
        onPreview={isEmpty && !isSample ? () => setPreview('enter') : undefined}
        onExitPreview={isSample ? () => setPreview('leave') : undefined}
      />
      <RelationSheet key={opening} open={edited !== undefined} onClose={close} />
    </>
  );
}
