/*
 * Shows the user's relations from the profile store, or sample people while the list is empty and
 * the preview is on. The workspace gets callbacks for starting and leaving the preview only when
 * that step is possible. Adding a person opens a separate sheet beside it.
 */
import { useMemo, useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { useTranslation } from '#texts/texts.ts';
import { useProfileStore } from '../profileStore.ts';
import { RelationSheet } from './edit/RelationSheet.tsx';
import { PeopleWorkspace } from './PeopleWorkspace.tsx';
import { sampleEdges, samplePeople } from './samplePeople.ts';

/** The people around the user; to somebody who has none yet, sample people on request. */
export function PeopleSection() {
  const { language } = useTranslation();
  const user = useAuthStore((session) => session.user);
  const relations = useProfileStore((state) => state.profile?.relations) ?? [];
  // Undefined until the user first starts the preview. This differs from "off", which plays the
  // "leave" transition, whereas undefined plays none.
  const [preview, setPreview] = useState<'on' | 'off'>();
  const [adding, setAdding] = useState(false);
  const isEmpty = relations.length === 0;
  // The first real relation ends the sample, even if `preview` is still "on".
  const isSample = isEmpty && preview === 'on';
  // The sample functions don't take the language. It is a dependency so that the sample is built
  // anew when the language changes.
  const sample = useMemo(
    () => (isSample && language ? { people: samplePeople(), edges: sampleEdges() } : undefined),
    [isSample, language],
  );

  // The key contains the user and the sample flag, so a change of either mounts a new workspace
  // without the state of the old one.
  return (
    <>
      <PeopleWorkspace
        key={`${user?.id} ${isSample}`}
        relations={sample?.people ?? relations}
        sampleEdges={sample?.edges}
        userName={getUserDisplayName(user)}
        transition={isEmpty && preview ? (isSample ? 'enter' : 'leave') : undefined}
        onAdd={() => setAdding(true)}
        onPreview={isEmpty && !isSample ? () => setPreview('on') : undefined}
        onExitPreview={isSample ? () => setPreview('off') : undefined}
      />
      <RelationSheet open={adding} onClose={() => setAdding(false)} />
    </>
  );
}
