import { createContext, useContext } from 'react';
import { animalName, type PersonaType } from './personaTypes.ts';

/** The art styles of the personas, each with a note from the designers. */
export const personaArtStyles = [
  {
    value: 'atlas',
    label: '线稿水彩',
    note: '32 张的底稿：形容词和 J/P 决定动物，每只动物演四个称号，名词决定姿势与道具，背景透明。',
  },
  {
    value: 'cute-ink',
    label: '萌系线稿',
    note: '深绿描线配薄荷与蜜桃水彩，角色、姿势和比例与底稿一致，只换画风。目前选用的就是它。',
  },
  {
    value: 'cute-pencil',
    label: '萌系彩铅',
    note: '彩铅绘本的笔触，毛色温暖自然，角色不变。',
  },
  {
    value: 'cute-soft',
    label: '萌系软糖',
    note: '不描线的柔软厚涂，毛茸茸的，六种里最暖，角色不变。',
  },
  {
    value: 'pencil',
    label: '彩铅绘本',
    note: '像绘本里走出来的角色，留着彩铅的颗粒，角色不变。',
  },
  {
    value: 'gouache',
    label: '水粉插画',
    note: '不描线的厚水粉，毛色自然，气质更成熟安静，角色不变。',
  },
] as const;

export type PersonaArtStyle = (typeof personaArtStyles)[number]['value'];

export const personaImagePath = (style: PersonaArtStyle, { code }: PersonaType): string =>
  `/images/persona/${style}/${code}.webp`;

export const PersonaArtContext = createContext<PersonaArtStyle>('cute-ink');

/**
 * Returns the picture of a persona in the style of `PersonaArtContext`. The `key` changes with the picture, so that
 * React creates a new element.
 */
export function usePersonaArt(type: PersonaType) {
  const style = useContext(PersonaArtContext);
  return {
    src: personaImagePath(style, type),
    key: `${style}-${type.code}`,
    animalName: animalName(type),
  };
}
