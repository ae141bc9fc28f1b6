/*
 * Feeds a PersonaWheel with one persona type for each pair of an adjective and the letter J or P.
 * The list of types is built once when the module loads, so a render only has to work out labels
 * and the image paths for the style that the context currently holds.
 */
import { useContext } from 'react';
import { PersonaWheel } from '#features/profilePage/persona/PersonaWheel.tsx';
import { PersonaArtContext, personaImagePath } from './personaArt.ts';
import { animalName, personaAdjectives, personaTypes } from './personaTypes.ts';

/** One persona type for each animal, because several types share an animal. */
const wheelTypes = personaAdjectives.flatMap((adjective) =>
  ['J', 'P'].map((order) =>
    personaTypes.find((type) => type.adjective === adjective && type.noun.code[1] === order)!,
  ),
);

export function DemoAnimalWheel() {
  const style = useContext(PersonaArtContext);
  return (
    <PersonaWheel
      items={wheelTypes.map((type) => ({
        key: type.code,
        src: personaImagePath(style, type),
        label: animalName(type),
      }))}
      pill="你会是哪一只？"
      hint="点击两侧或拖动切换"
      ariaLabel="8 种小动物转盘，拖动查看"
      currentLabel={(name) => `当前是${name}，左右方向键查看其他小动物`}
    />
  );
}
