/** Starts the back end with the built app. */
import { port } from './port'
import { listen, serveApp } from './app'
import { greet } from './greeting'

serveApp(process.env.QUORVI_DIST)
greet(await listen(port))
