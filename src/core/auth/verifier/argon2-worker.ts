import { type Argon2Input, argon2 } from './argon2.ts';

addEventListener('message', ({ data }: MessageEvent<Argon2Input>) => {
  argon2(data).then(
    (hash) => postMessage({ hash }),
    (error) => postMessage({ error: String(error) }),
  );
});
