import { buildConfig } from '#base/buildConfig.ts';

/** The code of a persona has one letter of each pair: E or I, N or S, T or F, J or P, A or M. */
const code = '[ei][ns][tf][jp][am]';
const isCode = new RegExp(`^${code}$`, 'i');
const remoteKey = new RegExp(
  `^(?:personality-)?(${code})$|^(?:https://[^/]+/|/)?vorlane/public/profile/(${code})\\.webp$`,
  'i',
);
const localKey = new RegExp(`(?:^|/|personality-)(${code})(?:\\.webp)?$`, 'i');

/** The personas on the wheel, one for each animal. */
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

/** Returns the URL of the service's image, or undefined if the key contains no persona. */
export function remotePersonaImageUrl(imageKey: string): string | undefined {
  const [, bare, inPath] = remoteKey.exec(imageKey) ?? [];
  const name = bare ?? inPath;
  return (
    name && `${buildConfig.profileImageOrigin}/vorlane/public/profile/${name.toUpperCase()}.webp`
  );
}

/** Returns the path of the image that is part of the client. An unknown persona gets the image of INTPM. */
export function localPersonaImageUrl(imageKey: string, personaCode = ''): string {
  const name = localKey.exec(imageKey)?.[1] ?? (isCode.test(personaCode) ? personaCode : 'INTPM');
  return `/images/persona/cute-ink/${name.toUpperCase()}.webp`;
}
