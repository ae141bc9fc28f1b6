import { usePersonaArt } from './personaArt.ts';
import type { PersonaType } from './personaTypes.ts';

interface PersonaMascotProps {
  type: PersonaType;
  /** Whether screen readers read the name of the animal. */
  named?: boolean;
  className?: string;
}

/** Shows the animal of a persona, in the art style of `PersonaArtContext`. */
export function PersonaMascot({ type, named = false, className }: PersonaMascotProps) {
  const { src, key, animalName } = usePersonaArt(type);
  return (
    <img
      key={key}
      src={src}
      alt={named ? animalName : ''}
      loading="lazy"
      draggable={false}
      className={className}
    />
  );
}
