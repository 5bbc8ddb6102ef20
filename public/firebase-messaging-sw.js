/*
 * Shows pushes while no page of the app is in front. The libraries are those of the page's own version, copied by
 * the build, and the settings come from the page that registers this worker.
 */
importScripts('/firebase/firebase-app-compat.js', '/firebase/firebase-messaging-compat.js');

firebase.initializeApp(JSON.parse(new URL(self.location.href).searchParams.get('config')));
firebase.messaging();
