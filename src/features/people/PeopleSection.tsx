import { useMemo, useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { RelationSheet } from './edit/RelationSheet.tsx';
import { PeopleWorkspace } from './PeopleWorkspace.tsx';
import { sampleEdges, samplePeople } from './samplePeople.ts';

/** The people around the user; to somebody who has none yet, sample people on request. */
export function PeopleSection() {
  const { language } = useTranslation();
  const user = useAuthStore((session) => session.user);
  const relations = useProfileStore((state) => state.profile?.relations) ?? [];
  const [preview, setPreview] = useState<'enter' | 'leave'>();
  const [adding, setAdding] = useState(false);
  const isEmpty = relations.length === 0;
  const isSample = isEmpty && preview === 'enter';
  // Whoever deletes their last person is not shown made-up ones.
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
        onAdd={() => setAdding(true)}
        onPreview={isEmpty && !isSample ? () => setPreview('enter') : undefined}
        onExitPreview={isSample ? () => setPreview('leave') : undefined}
      />
      <RelationSheet open={adding} onClose={() => setAdding(false)} />
    </>
  );
}
