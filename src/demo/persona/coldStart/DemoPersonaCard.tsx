import { PersonaCard } from '#features/profilePage/persona/PersonaCard.tsx';
import { PersonaMascot } from '../PersonaMascot.tsx';
import { type ColdStartPersona, personalityOf } from './persona.ts';
import { PersonaRetakeButton } from './PersonaRetakeButton.tsx';

export function DemoPersonaCard({ persona, name }: { persona: ColdStartPersona; name: string }) {
  const personality = personalityOf(persona);
  return (
    <PersonaCard
      personality={personality}
      nickname={name}
      tone={persona.type.adjective.tone}
      image={<PersonaMascot type={persona.type} named />}
      action={<PersonaRetakeButton personality={personality} />}
    />
  );
}
