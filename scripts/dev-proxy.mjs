/** What the live-reload server passes on to the back end. */
const paths = [
  '/google.firestore.v1.Firestore',
  '/identitytoolkit.googleapis.com',
  '/securetoken.googleapis.com',
  '/v0/b',
  '/v1/projects',
  '/executarFuncao',
  '/api',
  '/lojas',
];

export default Object.fromEntries(paths.map((path) => [path, { target: process.env.BACKEND }]));
