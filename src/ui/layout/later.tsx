import { type ComponentType, useEffect, useState } from "react";

/**
 * A component that browsers load apart from the first page: when it is first drawn, or with its `load`. React's `lazy`
 * would show it 300 ms after it has come; this one shows at once, and needs no wait at all when it is already there.
 */
export function later<Props extends object>(fetch: () => Promise<ComponentType<Props>>, Waiting?: ComponentType) {
  let loaded: ComponentType<Props> | undefined;
  const load = async () => {
    loaded ??= await fetch();
    return loaded;
  };

  function Later(props: Props) {
    const [Loaded, setLoaded] = useState(() => loaded);
    useEffect(() => {
      if (Loaded) return;
      load().then(
        (component) => setLoaded(() => component),
        (failure) =>
          setLoaded(() => {
            throw failure; // while drawing, so that the app's error page takes it
          }),
      );
    }, [Loaded]);
    if (Loaded) return <Loaded {...props} />;
    return Waiting && <Waiting />;
  }
  return Object.assign(Later, { load });
}
