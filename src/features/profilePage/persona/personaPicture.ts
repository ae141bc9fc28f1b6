import { buildConfig } from '#base/buildConfig.ts';

/** A letter of each pair: E or I, N or S, T or F, J or P, A or M. */
const code = '[ei][ns][tf][jp][am]';
const isCode = new RegExp(`^${code}$`, 'i');
const remoteKey = new RegExp(
  `^(?:personality-)?(${code})$|^(?:https://[^/]+/|/)?vorlane/public/profile/(${code})\\.webp$`,
  'i',
);
const localKey = new RegExp(`(?:^|/|personality-)(${code})(?:\\.webp)?$`, 'i');

/** One persona for each animal. */
export const wheelCodes = [
  'INTJM',
  'INTPM',
  'INFJM',
  'INFPM',
  'ENTJM',
  'ENTPM',
  'ENFJM',
  'ENFPM',
] as const;

/** The service's own picture of a persona; nothing for a key that names none. */
export function remotePersonaImageUrl(imageKey: string): string | undefined {
  const [, bare, inPath] = remoteKey.exec(imageKey) ?? [];
  const name = bare ?? inPath;
  return (
    name && `${buildConfig.profileImageOrigin}/vorlane/public/profile/${name.toUpperCase()}.webp`
  );
}

/** The picture that comes with the client. A persona that it does not know looks like INTPM. */
export function localPersonaImageUrl(imageKey: string, personaCode = ''): string {
  const name = localKey.exec(imageKey)?.[1] ?? (isCode.test(personaCode) ? personaCode : 'INTPM');
  return `/images/persona/cute-ink/${name.toUpperCase()}.webp`;
}
