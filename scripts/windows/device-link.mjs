/**
 * Stands between a page and its device, and changes what the page is told. Names from the database come twice as long, and the
 * device can seem to have other preferences and secrets, to see the app in Arabic or locked. None of that is stored.
 *
 *     const device = await deviceLink(page);
 *     if (device.pretend({ preferences: { 'app.locale': 'ar' } })) await page.reload();
 *     const [[id]] = await device.ask('SELECT id FROM cases');
 */
export async function deviceLink(page) {
  let pretended = {};
  let ask;
  await page.routeWebSocket('**/device?*', (socket) => {
    const { preferences, secrets } = pretended;
    const host = socket.connectToServer();
    /** What becomes of the answers to some calls. */
    const answers = new Map();
    ask = (sql) =>
      new Promise((resolve, reject) => {
        const id = -1 - answers.size;
        answers.set(id, ({ result, error }) => (error ? reject(error) : resolve(result[0].rows)));
        host.send(JSON.stringify({ id, name: 'execute', args: [[{ sql }], false] }));
      });
    socket.onMessage((message) => {
      const { id, name, args } = JSON.parse(message);
      const isForgotten = /^(write|delete)Preference$/.test(name) ? preferences : secrets;
      if (isForgotten && /^(write|delete)(Preference|Secret)$/.test(name))
        return socket.send(JSON.stringify({ id }));
      const change = name === 'readSecret' && secrets?.[args[0]];
      if (change)
        answers.set(id, ({ result }) => socket.send(JSON.stringify({ id, result: change(result) })));
      host.send(message);
    });
    host.onMessage((message) => {
      const answer = JSON.parse(message);
      if (answers.has(answer.id)) return answers.get(answer.id)(answer);
      if (answer.id === 0) Object.assign(answer.result.preferences, preferences);
      if (Array.isArray(answer.result)) answer.result.forEach(lengthenNames);
      socket.send(JSON.stringify(answer));
    });
  });
  return {
    ask: (sql) => ask(sql),
    /** Returns whether the page has yet to be loaded again for it. */
    pretend(others) {
      const { preferences, secrets } = pretended;
      pretended = others;
      return secrets !== others.secrets || JSON.stringify(preferences) !== JSON.stringify(others.preferences);
    },
  };
}

function lengthenNames({ columns = [], rows = [] }) {
  for (const [place, column] of columns.entries()) {
    if (!/(^|_)(name|model)$/.test(column) || column === 'search_name') continue;
    // Names begin with a capital or an Arabic letter, codes do not.
    for (const row of rows)
      if (/^[\p{Lu}\p{Lo}]/u.test(row[place])) row[place] = `${row[place]} ${row[place]}`;
  }
}
