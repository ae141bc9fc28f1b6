/*
 * Lets the visitor pick an art style and a persona, and shows both choices in a profile and in a
 * gallery. The two choices live in this component because its parts share them: a persona chosen
 * in the gallery also changes the profile and the style picker. The style reaches the picker and
 * the profile as a prop, but the gallery through `PersonaArtContext`.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowLeftIcon } from '#ui/icons/icons.ts';
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { AppearanceButton } from './persona/AppearanceButton.tsx';
import { ArtStylePicker } from './persona/ArtStylePicker.tsx';
import { PersonaArtContext, type PersonaArtStyle, personaArtStyles } from './persona/personaArt.ts';
import { PersonaGallery } from './persona/PersonaGallery.tsx';
import { personaTypes } from './persona/personaTypes.ts';
import { ProfileDemoStates } from './persona/profile/ProfileDemoStates.tsx';
import { useScrollToHash } from './useScrollToHash.ts';
import './persona/persona.css';

/**
 * Used for both the page title and the visible heading.
 */
const title = '人格图鉴';

/** Shows all personas as animals, and the profile page of a user with the chosen persona. */
export default function PersonaDemoPage() {
  usePageTitle(title);
  const [style, setStyle] = useState<PersonaArtStyle>('cute-ink');
  // The state holds the persona object itself, not its code. The search runs only for the first
  // render. If no persona has the code "INTJA", the first one is taken, so `personaTypes` must not
  // be empty.
  const [type, setType] = useState(
    () => personaTypes.find(({ code }) => code === 'INTJA') ?? personaTypes[0]!,
  );
  useScrollToHash();

  // The number 32 in the header is fixed text, while the number of styles is counted from
  // `personaArtStyles`. The links `#profile` and `#atlas` need elements with these ids in the
  // content below.
  return (
    <main className="mx-auto overflow-x-clip grid max-w-7xl grid-cols-1 gap-8 px-(--vl-ui2-gutter) py-6 sm:px-(--vl-ui2-page)">
      <header lang="zh-CN" className="flex flex-wrap items-center gap-x-4 gap-y-2">
        <Button asChild variant="ghost" size="sm">
          <Link to={appRoutes.componentsDemo}>
            <ArrowLeftIcon size={16} />
            返回组件总览
          </Link>
        </Button>
        <div className="max-sm:order-first max-sm:w-full">
          <h1 className="text-2xl font-semibold">{title}</h1>
          <p className="text-xs text-muted">{`32 型 · ${personaArtStyles.length} 种画风比选`}</p>
        </div>
        <nav aria-label="页面分区" className="ml-auto flex">
          <Button asChild variant="ghost" size="sm">
            <a href="#profile">画像</a>
          </Button>
          <Button asChild variant="ghost" size="sm">
            <a href="#atlas">图鉴</a>
          </Button>
        </nav>
        <AppearanceButton />
      </header>
      <div className="grid grid-cols-1 gap-10 lg:grid-cols-[15rem_minmax(0,1fr)]">
        <aside className="lg:sticky lg:top-6 lg:self-start">
          <ArtStylePicker style={style} onChange={setStyle} type={type} />
        </aside>
        <div className="grid grid-cols-1 gap-16">
          <ProfileDemoStates art={style} type={type} onTypeChange={setType} />
          <PersonaArtContext value={style}>
            <PersonaGallery chosen={type} onChoose={setType} />
          </PersonaArtContext>
        </div>
      </div>
    </main>
  );
}
