const folder = '/skins/doudou/lottie/characters/dou';

interface Animation {
  assets?: { u?: string; p?: string; e?: number }[];
}

async function fetchAnimation(): Promise<Animation> {
  const answer = await fetch(`${folder}/animations/talking.json`);
  if (!answer.ok) throw new Error(`Mascot animation request failed: ${answer.status}`);
  const animation: Animation = await answer.json();
  return {
    ...animation,
    // Without this path, the player would request the images relative to the page.
    assets: animation.assets?.map((asset) =>
      asset.p && asset.e !== 1 ? { ...asset, u: `${folder}/images/` } : asset,
    ),
  };
}

let shared: Promise<Animation> | undefined;

/** Loads the animation once for all mascots. After a failed request, the next call tries again. */
export function loadMascotTalkingAnimation(): Promise<Animation> {
  shared ??= fetchAnimation().catch((failure: unknown) => {
    shared = undefined;
    throw failure;
  });
  return shared;
}
