import './login'
import './organize'
import './user'
