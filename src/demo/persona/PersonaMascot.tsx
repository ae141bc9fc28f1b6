import type { PersonaType } from './personaTypes.ts';
import { usePersonaArt } from './personaArt.ts';

interface PersonaMascotProps {
  type: PersonaType;
  /** The animal is read out. */
  named?: boolean;
  className?: string;
}

/** The animal of a persona, in the style of its surroundings. */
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
