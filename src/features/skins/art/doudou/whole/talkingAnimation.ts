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
    // The player looks for pictures beside the page, unless it is told where they are.
    assets: animation.assets?.map((asset) =>
      asset.p && asset.e !== 1 ? { ...asset, u: `${folder}/images/` } : asset,
    ),
  };
}

let shared: Promise<Animation> | undefined;

/** Gives the same animation to everybody who asks. One that could not be loaded is asked for anew. */
export function loadMascotTalkingAnimation(): Promise<Animation> {
  shared ??= fetchAnimation().catch((failure: unknown) => {
    shared = undefined;
    throw failure;
  });
  return shared;
}
